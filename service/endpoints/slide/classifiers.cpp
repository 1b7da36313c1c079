#include "service/endpoints/slide/classifiers.h"

#include "service/http/answers.h"
#include "service/http/formdata.h"
#include "service/reading/classes.h"

#include <QBuffer>
#include <QImageReader>

namespace
{

constexpr int largestSide = 4096; // pixels
constexpr int mostShapes = 5000;  // of a page

using Classify = QJsonValue (*)(const Outlook&);

struct Question {
    QJsonObject fields;
    QVector<QByteArray> pictures;
};

std::optional<Question> readForm(const HttpRequest& request)
{
    const std::optional<QVector<FormPart>> parts = formPartsOf(request);
    if (!parts)
        return {};
    Question question;
    for (const FormPart& part : *parts) {
        if (part.name == "image_files")
            question.pictures += part.content;
        else
            question.fields[part.name] = QString::fromLatin1(part.content);
    }
    return question;
}

std::optional<QJsonObject> openPayload(const QJsonObject& fields, const Keys& keys)
{
    const auto bytes = [&](const char* name) { return QByteArray::fromBase64(fields[name].toString().toLatin1()); };
    const auto key = decryptRsa(keys.pair("rsa.20160113").privateKey, bytes("key"));
    const auto payload = key ? decryptAesCbc(*key, QByteArray(16, '\0'), bytes("encrypt_data")) : std::nullopt;
    return payload ? std::optional(QJsonDocument::fromJson(*payload).object()) : std::nullopt;
}

QImage readPicture(QByteArray bytes)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    return std::max(reader.size().width(), reader.size().height()) > largestSide ? QImage() : reader.read();
}

HttpReply answer(Question question, Classify classify, const Keys& keys, const Uploads& uploads)
{
    const std::optional<QJsonObject> payload = openPayload(question.fields, keys);
    if (!payload)
        return recognitionFailure("encrypt_data: can't be opened: wrong key or damaged");
    const QJsonArray pages = (*payload)["slide_json"].toArray();
    if (pages.isEmpty())
        return recognitionFailure("slide_json: no slide");
    for (const QJsonValue key : (*payload)["image_object_keys"].toArray())
        question.pictures += uploads.object(key.toString()).value_or(QByteArray());
    if (question.pictures.size() != pages.size())
        return recognitionFailure(
            QString("pictures: %1 for %2 slides").arg(question.pictures.size()).arg(pages.size()));

    QJsonArray answers;
    for (int i = 0; i < pages.size(); ++i) {
        const Outlook page{pages[i].toArray(), (*payload)["slide_num"].toInt(), readPicture(question.pictures[i])};
        if (page.picture.isNull())
            return recognitionFailure(QString("picture %1: unknown, or not readable").arg(i + 1));
        if (page.shapes.size() > mostShapes)
            return recognitionFailure(QString("slide %1: too many shapes").arg(i + 1));
        answers.append(classify(page));
    }
    return jsonReply(recognitionAnswer(answers));
}

} // namespace

void addClassifierRoutes(Routes& routes, const Keys& keys, const Uploads& uploads)
{
    const std::pair<QString, Classify> classifiers[] = {{"merge_classifier", classifyPage},
                                                        {"page_shape_classifier", classifyPage},
                                                        {"outline_classifier", classifyOutline},
                                                        {"theme/shape_classifier", classifyThemeSlide},
                                                        {"theme/layout_classifier", classifyLayout}};
    for (const auto& classifier : classifiers) {
        const QString path = "/beautify/recogz/" + classifier.first;
        const auto ask = [keys, &uploads, classify = classifier.second](const Question& question) {
            return answer(question, classify, keys, uploads);
        };
        routes.on("POST", path, [ask](const HttpRequest& request) { return ask({request.json(), {}}); });
        routes.on("POST", path + "/v2", [ask](const HttpRequest& request) {
            const std::optional<Question> form = readForm(request);
            return form ? ask(*form) : recognitionFailure("body: no form data");
        });
    }
}
