/*
 * Collects years, telephone numbers, mail addresses and company names from plain text with regular
 * expressions. factsIn takes the addresses first, cuts them and the full dates out of a copy, and
 * looks for years and telephone numbers in what is left, line by line. Companies are read from the
 * lines of the uncut text.
 */
#include "service/reading/texts/facts.h"

#include "service/reading/roles.h"

#include <QRegularExpression>

namespace
{

// Unicode properties let \b, \w and \d take in letters and digits beyond ASCII.
QRegularExpression words(const QString& pattern)
{
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption |
                                           QRegularExpression::UseUnicodePropertiesOption);
}

QStringList found(const QRegularExpression& form, const QString& text)
{
    QStringList all;
    for (auto match = form.globalMatch(text); match.hasNext();)
        all.append(match.next().captured().trimmed());
    return all;
}

// A date has digits that are neither a year of its own nor a telephone number.
QString withoutDates(QString text)
{
    static const QString month = "(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\\.?";
    static const QRegularExpression dates[] = {
        words(R"(\d{2,4}\s*年\s*\d{1,2}\s*月(?:\s*\d{1,2}\s*[日号])?)"),
        words(R"((?<!\d)\d{4}[-./]\d{1,2}(?:[-./]\d{1,2})?(?!\d))"),
        words(R"((?<!\d)\d{1,2}[-./]\d{1,2}[-./]\d{2,4}(?!\d))"),
        words(QString(R"((?:\b\d{1,2}(?:st|nd|rd|th)?\s+(?:of\s+)?)?\b%1(?:\s+\d{1,2}(?:st|nd|rd|th)?)?,?\s+\d{4}\b)")
                  .arg(month))};
    // A line break takes the place of each date, so the digits on both sides of it can't join into
    // a telephone number.
    for (const QRegularExpression& date : dates)
        text.replace(date, "\n");
    return text;
}

// Digits in groups that are no amount, range of years or number of things.
QStringList telephoneNumbersIn(const QString& line)
{
    static const QRegularExpression label =
        words(R"(\b(?:tel|telephone|phone|mobile|cell|fax|call)\b|电话|手机|热线|传真)");
    // Takes 7 to 15 digits with at most two separators between neighbours: "+49 (0)30 123456-78"
    // has 13.
    static const QRegularExpression digits(R"((?<![\w.,+(])[+(]{0,2}\d(?:[ ()./-]{0,2}\d){6,14}(?!\w|[.,]\d))");
    static const QRegularExpression amount(
        R"(^\d{1,3}(?:[ .]\d{3})+$|^\d+\.\d{1,2}$|^(?:19|20)\d\d\s*[-/]\s*(?:19|20)\d\d$)");
    static const QRegularExpression value(R"([$€£¥￥]\s*$)"), unit(R"(^\s*(?:[%$€£¥￥‰]|\p{L}))");
    const bool hasLabel = line.contains(label);
    QStringList numbers;
    for (auto match = digits.globalMatch(line); match.hasNext();) {
        const QRegularExpressionMatch one = match.next();
        const bool isValue =
            line.left(one.capturedStart()).contains(value) || line.mid(one.capturedEnd()).contains(unit);
        // A label overrules both tests for the entire line. In "Call 5551234 now" the word behind
        // would otherwise pass for a unit, as EUR does in "1234567 EUR".
        if (hasLabel || (!isValue && !one.captured().contains(amount)))
            numbers.append(one.captured());
    }
    return numbers;
}

// The whole line, or what stands behind a label such as "Company:".
QString companyIn(const QString& line)
{
    static const QRegularExpression label(R"(^[^:：]{1,20}[:：]\s*)");
    static const QRegularExpression sentence(R"(^(?:we|our|i|the|a|an|this|in|at|for|every|each)\b|[.!?。！？]$)",
                                             QRegularExpression::CaseInsensitiveOption);
    // The role is judged with the label still on, but the sentence test needs the bare name, since
    // "We" counts only at its start.
    const QString name = QString(line).remove(label).trimmed();
    return roleOfByline(line) == Role::Company && !name.contains(sentence) ? name : QString();
}

} // namespace

Facts factsIn(const QString& text)
{
    static const QRegularExpression mail(R"([\w.+-]+@[\w-]+(?:\.[\w-]+)+)");
    // The year must stand alone: 12024, 3.2019 and both ends of 2019-2024 are refused, while 年 may
    // follow directly.
    static const QRegularExpression year(R"((?<![\w.,/-])(?:19|20)\d\d(?=年|(?!\w|[.,]\d|[/-]\d)))");
    static const QRegularExpression lineEnds("[\\r\\n\\v]+");
    Facts facts;
    facts.mails = found(mail, text);
    // Addresses are cut out before the numbers are read, or digits within them could be taken for
    // years or telephone numbers.
    const QStringList lines = withoutDates(QString(text).replace(mail, "\n")).split(lineEnds, Qt::SkipEmptyParts);
    for (const QString& line : lines) {
        facts.years += found(year, line);
        facts.telephoneNumbers += telephoneNumbersIn(line);
    }
    for (const QString& line : text.split(lineEnds, Qt::SkipEmptyParts))
        if (const QString company = companyIn(line.trimmed()); !company.isEmpty())
            facts.companies.append(company);
    // The first of equal finds stays, so each list keeps the order of the text.
    for (QStringList* list : {&facts.years, &facts.telephoneNumbers, &facts.mails, &facts.companies})
        list->removeDuplicates();
    return facts;
}
