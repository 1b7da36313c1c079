#include "service/endpoints/slide/summaries.h"

#include "service/http/answers.h"
#include "service/insight/summaryslide.h"
#include "service/matching/choice.h"
#include "service/reading/recognition.h"
#include "service/secrets/block.h"

#include <QJsonArray>
#include <QTimer>
#include <QUrl>
#include <QUuid>

namespace
{

constexpr int mostAttempts = 5;

} // namespace

Summaries::Summaries(const Designs& designs, const Keys& keys, Uploads& uploads, Studio& studio)
    : m_designs(designs)
    , m_keys(keys)
    , m_uploads(uploads)
    , m_studio(studio)
{
}

void Summaries::addRoutes(Routes& routes)
{
    routes.on("POST", "/beautify/structppt/s/pomra/beautify/slide/bytablechart",
              [this](auto& request) { return summarize(request); });
}

HttpReply Summaries::summarize(const HttpRequest& request)
{
    const QJsonObject body = request.json();
    const std::optional<QJsonObject> tree =
        openAiPayload(body["encrypted_aes_key"].toString(), body["encrypted_slide"].toString(), m_keys);
    if (!tree)
        return codeFailure("encrypted_slide: can't be opened");
    const Summary summary = Summary::read(*tree);
    if (summary.findings.isEmpty())
        return codeFailure("encrypted_slide: no findings");
    std::optional<QByteArray> slide;
    for (const QJsonValue attachment : (*tree)["attachment"].toArray())
        if (attachment["attachment_format"] == "af_pptx" && !slide)
            slide = m_uploads.object(QUrl(attachment["url"].toString()).path().mid(1));
    if (!slide || !SlideFile::open(*slide))
        return codeFailure("attachment: no slide that was uploaded here");

    HttpReply reply;
    reply.later = [=, this](const ReplyLater& done) {
        const auto answer = [=, this](const QByteArray& file) {
            const std::optional<QString> key = file.isEmpty() ? std::nullopt : m_uploads.keep(file, "summary.pptx");
            if (!key)
                return done(codeFailure("the slide can't be made"));
            done(codeReply(QJsonObject{{"file_url", Uploads::address(request, *key)},
                                       {"task_id", QUuid::createUuid().toString(QUuid::WithoutBraces)}}));
        };
        // An object that nobody could read beside the findings stays out.
        compose(*slide, summary, true, [=, this](const QByteArray& file) {
            file.isEmpty() ? compose(*slide, summary, false, answer) : answer(file);
        });
    };
    return reply;
}

void Summaries::compose(const QByteArray& userSlide, const Summary& summary, bool keepsObject, const Done& done)
{
    SlideFile slide = *SlideFile::open(userSlide);
    makeSummarySlide(slide, summary, keepsObject);
    const QByteArray file = slide.save();
    SlideContent content = readSlide(*SlideFile::open(file));
    content.type = "text";
    Wish wish;
    wish.look = "own";
    composeFirst(file, chooseDesigns(m_designs, content, recognise(content), wish).mid(0, mostAttempts), done);
}

void Summaries::composeFirst(const QByteArray& slide, QVector<const Design*> designs, const Done& done)
{
    if (designs.isEmpty())
        return QTimer::singleShot(0, [done] { done({}); });
    Order order;
    order.slide = slide;
    order.kind = "text";
    order.keepsTableLook = true;
    order.design = designs.takeFirst();
    m_studio.compose(order, [=, this](const Work& work) {
        work.outcome == Work::Done ? done(work.file) : composeFirst(slide, designs, done);
    });
}
