/*
 * Recognises texts that name a time and works out their order. isTime checks the written form, and
 * inOrderOfTime turns each text into a year and a part of it, then returns the positions from
 * first to last. An empty result means that the order can't be told.
 */
#include "service/insight/times.h"

#include <QRegularExpression>

#include <algorithm>
#include <numeric>
#include <optional>

namespace
{

// Compared member by member as declared, so the year must stay before the part.
struct Moment {
    int year = 0; // 0 where none is written
    int part = 0; // of the year or the week

    auto operator<=>(const Moment&) const = default;
};

// "March", "周三", "十月": its number.
int namedPart(const QString& text)
{
    static const QStringList months{"jan", "feb", "mar", "apr", "may", "jun", "jul", "aug", "sep", "oct", "nov", "dec"},
        days{"mon", "tue", "wed", "thu", "fri", "sat", "sun"},
        digits{"一", "二", "三", "四", "五", "六", "七", "八", "九", "十", "十一", "十二"};
    for (const QStringList& names : {months, days, digits})
        for (int i = int(names.size()) - 1; i >= 0; --i)
            if (text.contains(names[i]))
                return i + 1;
    return text.contains(u'日') ? int(days.size()) : 0;
}

std::optional<Moment> momentOf(const QString& written)
{
    static const QRegularExpression fullYear("(?:19|20)\\d\\d"), number("\\d+"),
        shortYear("^(?:[qh]\\d[ /'’-]*|[a-z.]+ *['’])(\\d\\d)$"); // "Jan 24" may be a day
    QString text = written.trimmed().toLower();
    Moment moment;
    if (const QRegularExpressionMatch year = fullYear.match(text); year.hasMatch()) {
        moment.year = year.captured().toInt();
        // The year's digits must go, or they would be counted again as a part.
        text.remove(year.capturedStart(), year.capturedLength());
    } else if (const QRegularExpressionMatch year = shortYear.match(text); year.hasMatch()) {
        moment.year = 2000 + year.captured(1).toInt();
        text.truncate(year.capturedStart(1));
    }
    moment.part = namedPart(text);
    QVector<int> numbers;
    for (auto found = number.globalMatch(text); found.hasNext();)
        numbers.append(found.next().captured().toInt());
    // In "3/4/2024" either number may be the month, so no moment is given.
    if (numbers.size() > 1 && text.contains('/'))
        return {};
    // Dates with dots put the day first: "15.3.2024" leaves 15 and 3, turned to 3 and 15, which
    // makes 315.
    if (text.contains('.'))
        std::reverse(numbers.begin(), numbers.end());
    for (const int one : std::as_const(numbers))
        moment.part = 100 * moment.part + one;
    return moment;
}

} // namespace

// Checks the form, not the calendar. The whole text has to match, so a sentence with a year in it
// is no time.
bool isTime(const QString& text)
{
    static const QRegularExpression time(
        "^(?:FY ?)?(?:(?:19|20)\\d\\d(?:[/-]\\d{2,4})?(?:年(?:\\d{1,2}月)?|年?第?[一二三四1-4]季度)?|[QH]\\d(?:[ "
        "/'’-]*\\d{2,4})?|"
        "(?:(?:19|20)\\d\\d[ -]?)[QH]\\d|(?:\\d{1,2}|[一二三四五六七八九十]{1,2})月|第?[一二三四1-4]季度|week \\d+|"
        "[1-4](?:st|nd|rd|th) (?:qtr|quarter)|quarter [1-4]|day "
        "\\d+|"
        "(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|"
        "oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)\\.?(?:[ '’-]+\\d{2,4})?|"
        "(?:mon|tues|wednes|thurs|fri|satur|sun)day|周[一二三四五六日]|星期[一二三四五六日]|"
        "\\d{4}-\\d\\d(?:-\\d\\d)?|\\d{1,2}[./]\\d{1,2}[./]\\d{2,4})$",
        QRegularExpression::CaseInsensitiveOption);
    return time.match(text.trimmed()).hasMatch();
}

QVector<int> inOrderOfTime(const QStringList& times)
{
    QVector<Moment> moments;
    for (const QString& time : times)
        if (const std::optional<Moment> moment = momentOf(time))
            moments.append(*moment);
    if (moments.size() != times.size() || moments.isEmpty())
        return {};
    QVector<int> places(moments.size());
    std::iota(places.begin(), places.end(), 0);
    const bool haveYears = moments.first().year > 0;
    // Labels with and without a year can't be compared.
    if (std::ranges::any_of(moments, [&](const Moment& one) { return (one.year > 0) != haveYears; }))
        return {};
    if (haveYears) {
        std::ranges::sort(places, {}, [&](int place) { return moments[place]; });
        const auto isRepeated = [&](int one, int next) { return moments[one] == moments[next]; };
        return std::ranges::adjacent_find(places, isRepeated) == places.end() ? places : QVector<int>();
    }
    // Months and days go round: a year may begin with any of them.
    int turns = 0;
    // Counts where the next label isn't later, with the last followed by the first. Oct, Nov, Dec,
    // Jan has one such place and is in order.
    for (int i = 0; i < moments.size(); ++i)
        turns += moments[i] >= moments[(i + 1) % moments.size()];
    if (turns == 1 && (moments.size() > 2 || moments.first() < moments.last()))
        return places;
    // Mar, Feb, Jan has two such places among three labels and is read backwards. Two labels turn
    // once either way, so they must simply rise.
    std::ranges::reverse(places);
    return turns == moments.size() - 1 && moments.size() > 2 && moments.first() > moments.last() ? places
                                                                                                 : QVector<int>();
}
