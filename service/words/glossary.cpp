#include "service/words/glossary.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

#include <unicode/translit.h>

#include <algorithm>
#include <memory>

namespace
{

const QRegularExpression chinese("\\p{Han}+");

bool isChinese(QChar c)
{
    return c.script() == QChar::Script_Han;
}

QString capitalised(const QStringList& words)
{
    static const QStringList small{"and", "or", "of", "the", "a", "for", "in", "to"};
    QStringList parts = words.join(' ').split(' ', Qt::SkipEmptyParts);
    for (int i = 0; i < parts.size(); ++i)
        if (i == 0 || !small.contains(parts[i]))
            parts[i][0] = parts[i][0].toUpper();
    return parts.join(' ');
}

} // namespace

Glossary::Glossary(const QString& folder)
{
    QFile file(folder + "/words.json");
    file.open(QIODevice::ReadOnly);
    const QJsonObject words = QJsonDocument::fromJson(file.readAll()).object();
    const QJsonObject glossary = words["glossary"].toObject(), related = words["related"].toObject(),
                      irregular = words["irregular"].toObject(), topics = words["topics"].toObject();
    for (auto it = glossary.begin(); it != glossary.end(); ++it) {
        m_english.insert(it.key(), it.value().toString());
        m_longest = std::max(m_longest, int(it.key().size()));
    }
    for (auto it = related.begin(); it != related.end(); ++it)
        m_related.insert(it.key(),
                         {it.value()[0].toVariant().toStringList(), it.value()[1].toVariant().toStringList()});
    for (auto it = irregular.begin(); it != irregular.end(); ++it)
        m_irregular.insert(it.key(), it.value().toString());
    for (auto it = topics.begin(); it != topics.end(); ++it)
        m_topics.insert(it.key(), it.value().toVariant().toStringList());
}

int Glossary::knownAt(const QString& text, int start) const
{
    for (int length = std::min(m_longest, int(text.size()) - start); length > 0; --length)
        if (m_english.contains(text.mid(start, length)))
            return length;
    return 0;
}

// The longest word first; a shorter one where the rest would be unknown after it.
bool Glossary::divide(const QString& text, QStringList& words) const
{
    QVector<int> next(text.size() + 1, 0); // length of the word at each place from which the end can be reached
    for (int from = text.size() - 1; from >= 0; --from)
        for (int length = std::min(m_longest, int(text.size()) - from); length > 0 && next[from] == 0; --length)
            if ((from + length == text.size() || next[from + length] > 0) && m_english.contains(text.mid(from, length)))
                next[from] = length;
    if (next[0] == 0)
        return false;
    for (int from = 0; from < text.size(); from += next[from])
        words += m_english[text.mid(from, next[from])];
    return true;
}

QString Glossary::english(const QString& text) const
{
    if (!hasChinese(text))
        return text;
    static const QRegularExpression year("(?<=\\d)\\s*年");
    static const std::pair<QChar, const char*> marks[] = {{u'：', ": "}, {u'，', ", "}, {u'、', ", "}, {u'（', " ("},
                                                          {u'）', ") "}, {u'。', ". "}, {u'！', "! "}, {u'？', "? "},
                                                          {u'；', "; "}, {u'《', " "},  {u'》', " "}};
    QString rest = text;
    rest.replace(year, " ");
    for (const auto& [mark, western] : marks)
        rest.replace(mark, QLatin1String(western));

    QStringList words;
    int end = 0;
    for (auto match = chinese.globalMatch(rest); match.hasNext();) {
        const QRegularExpressionMatch part = match.next();
        words += rest.mid(end, part.capturedStart() - end);
        if (!divide(part.captured(), words))
            return inLatinLetters(text);
        end = part.capturedEnd();
    }
    words += rest.mid(end);
    static const QRegularExpression beforeMark("\\s+(?=[,.:;!?)])");
    return capitalised(words).remove(beforeMark);
}

QStringList Glossary::wordsOf(const QString& text) const
{
    static const QRegularExpression word("\\p{Han}+|[\\p{L}]{3,}");
    static const QStringList empty{"the", "and", "for", "with", "our", "your", "are", "was", "how",  "what",
                                   "why", "who", "not", "all",  "new", "you",  "its", "has", "from", "that"};
    QStringList words;
    for (auto match = word.globalMatch(text.toLower()); match.hasNext();) {
        const QString found = match.next().captured();
        if (!isChinese(found.front())) {
            words += found;
            continue;
        }
        for (int at = 0; at < found.size();) {
            const int length = knownAt(found, at);
            if (length > 0)
                words += m_english[found.mid(at, length)].toLower().split(' ', Qt::SkipEmptyParts);
            at += std::max(1, length);
        }
    }
    words.erase(std::remove_if(words.begin(), words.end(), [](const QString& one) { return empty.contains(one); }),
                words.end());
    return words;
}

QString Glossary::baseOf(const QString& word) const
{
    if (const QString base = m_irregular.value(word); !base.isEmpty())
        return base;
    static const std::pair<QRegularExpression, const char*> endings[] = {
        {QRegularExpression("ies$"), "y"},       {QRegularExpression("(?<=[sxz]|ch|sh)es$"), ""},
        {QRegularExpression("(?<=[^s])s$"), ""}, {QRegularExpression("([^aeiou])\\1(?:ing|ed)$"), "\\1"},
        {QRegularExpression("(?:ing|ed)$"), ""}, {QRegularExpression("(?:ing|ed)$"), "e"},
    };
    for (const auto& [ending, base] : endings) {
        QString shorter = word;
        shorter.replace(ending, base);
        if (shorter != word && shorter.size() > 2 && (m_related.contains(shorter) || word.endsWith('s')))
            return shorter;
    }
    return word;
}

bool hasChinese(const QString& text)
{
    return std::any_of(text.begin(), text.end(), isChinese);
}

QString inLatinLetters(const QString& text)
{
    UErrorCode error = U_ZERO_ERROR;
    static const std::unique_ptr<icu::Transliterator> reader(
        icu::Transliterator::createInstance("Han-Latin", UTRANS_FORWARD, error));
    if (!reader)
        return text;
    icu::UnicodeString letters(reinterpret_cast<const char16_t*>(text.utf16()), text.size());
    reader->transliterate(letters);
    QString read = QString::fromUtf16(letters.getBuffer(), letters.length()).simplified();
    if (!read.isEmpty())
        read[0] = read[0].toUpper();
    return read;
}
