/*
 * Works out the number a formula stands for by recursive descent, straight from the text and
 * without building a tree. evaluate() makes a Reader for one text; read() calls sum(), which goes
 * down through product(), power() and signedValue() to single(), and brackets lead back to sum().
 * The methods share the position m_at and move it past what they have read. A fault puts it at the
 * end of the text, which stops the loops, and read() then gives nothing.
 */
#include "host/animation/formula.h"

#include <algorithm>
#include <cmath>

namespace animation
{

namespace
{

// Sums of products of powers. Each level reads what binds more tightly first; after a fault all of them only return.
class Reader
{
public:
    // Text and values are held by reference and must outlive the Reader.
    Reader(const QString& text, const QHash<QString, double>& values)
        : m_text(text)
        , m_values(values)
    {
    }

    std::optional<double> read()
    {
        const double value = sum();
        skipBlanks();
        // Something left over is a fault, as in "2 3". A result like that of 1/0 or sqrt(-1)
        // raises none on the way and is refused here, because it is not finite.
        return m_isFaulty || m_at < m_text.size() || !std::isfinite(value) ? std::nullopt : std::optional(value);
    }

private:
    static constexpr int deepest = 50;

    double fault()
    {
        m_isFaulty = true;
        m_at = m_text.size();
        return 0;
    }

    void skipBlanks()
    {
        while (m_at < m_text.size() && m_text[m_at].isSpace())
            ++m_at;
    }

    // Moves on only when the sign is there, so callers can try one sign after another.
    bool take(char sign)
    {
        skipBlanks();
        if (m_at >= m_text.size() || m_text[m_at] != QLatin1Char(sign))
            return false;
        ++m_at;
        return true;
    }

    // Works from left to right: 5-2-1 is 2.
    double sum()
    {
        double value = product();
        for (;;) {
            if (take('+'))
                value += product();
            else if (take('-'))
                value -= product();
            else
                return value;
        }
    }

    double product()
    {
        double value = power();
        for (;;) {
            if (take('*'))
                value *= power();
            else if (take('/'))
                value /= power();
            else if (take('%'))
                value = std::fmod(value, power());
            else
                return value;
        }
    }

    // The right side calls power() again, so 2^3^2 is 2^9 = 512. The sign belongs to the base:
    // -2^2 is 4.
    double power()
    {
        const double base = signedValue();
        return take('^') ? std::pow(base, power()) : base;
    }

    double signedValue()
    {
        // Signs, brackets and arguments nest through here, which bounds their recursion. The depth
        // goes down again after each value, so a long flat sum is not limited.
        if (++m_depth > deepest)
            return fault();
        double value = 0;
        if (take('-'))
            value = -signedValue();
        else if (take('+'))
            value = signedValue();
        else
            value = single();
        --m_depth;
        return value;
    }

    // Tries a bracket, then a number, then a name. take() has skipped the blanks even if there is
    // no bracket, so start is at the first letter.
    double single()
    {
        if (take('(')) {
            const double value = sum();
            return take(')') ? value : fault();
        }
        const int start = m_at;
        while (m_at < m_text.size() && isPartOfNumber(start))
            ++m_at;
        if (m_at > start) {
            bool isNumber = false;
            const double value = m_text.midRef(start, m_at - start).toDouble(&isNumber);
            return isNumber ? value : fault();
        }
        while (m_at < m_text.size() &&
               (m_text[m_at].isLetterOrNumber() || QStringLiteral("#_$").contains(m_text[m_at])))
            ++m_at;
        return named(m_text.mid(start, m_at - start));
    }

    // Digits, a point, and an exponent behind them.
    bool isPartOfNumber(int start) const
    {
        const QChar letter = m_text[m_at];
        if (letter.isDigit() || letter == QLatin1Char('.'))
            return true;
        // An "e" at the start is left for named(), so "2*e" finds the constant.
        if (m_at == start)
            return false;
        const QChar before = m_text[m_at - 1];
        if (letter == QLatin1Char('e') || letter == QLatin1Char('E'))
            return before.isDigit() && m_at + 1 < m_text.size() &&
                   (m_text[m_at + 1].isDigit() || m_text[m_at + 1] == QLatin1Char('-') ||
                    m_text[m_at + 1] == QLatin1Char('+'));
        // "2e-3" is one number, while in "2-3" the sign ends the first one.
        return (letter == QLatin1Char('-') || letter == QLatin1Char('+')) &&
               (before == QLatin1Char('e') || before == QLatin1Char('E'));
    }

    double named(const QString& name)
    {
        if (name.isEmpty())
            return fault();
        // Without a bracket it is a constant or a given value; pi and e win over values of the
        // same name.
        if (!take('(')) {
            if (name == QLatin1String("pi"))
                return M_PI;
            if (name == QLatin1String("e"))
                return M_E;
            const auto found = m_values.find(name);
            return found == m_values.end() ? fault() : *found;
        }
        const double first = sum();
        const bool hasSecond = take(',');
        const double second = hasSecond ? sum() : 0;
        if (!take(')'))
            return fault();
        if (hasSecond)
            return name == QLatin1String("min")   ? std::min(first, second)
                   : name == QLatin1String("max") ? std::max(first, second)
                                                  : fault();
        // Angles are in radians. An unknown name gives a null pointer and so a fault, as does min
        // or max with one argument.
        static const QHash<QString, double (*)(double)> functions = {
            {"abs", [](double x) { return std::abs(x); }},
            {"acos", [](double x) { return std::acos(x); }},
            {"asin", [](double x) { return std::asin(x); }},
            {"atan", [](double x) { return std::atan(x); }},
            {"ceil", [](double x) { return std::ceil(x); }},
            {"cos", [](double x) { return std::cos(x); }},
            {"exp", [](double x) { return std::exp(x); }},
            {"floor", [](double x) { return std::floor(x); }},
            {"ln", [](double x) { return std::log(x); }},
            {"log", [](double x) { return std::log10(x); }},
            {"rand", [](double x) { return x / 2; }}, // the same pictures every time
            {"sgn", [](double x) { return double((x > 0) - (x < 0)); }},
            {"sin", [](double x) { return std::sin(x); }},
            {"sqrt", [](double x) { return std::sqrt(x); }},
            {"tan", [](double x) { return std::tan(x); }},
        };
        const auto function = functions.value(name);
        return function ? function(first) : fault();
    }

    const QString& m_text;
    const QHash<QString, double>& m_values;
    int m_at = 0;
    int m_depth = 0;
    bool m_isFaulty = false;
};

} // namespace

std::optional<double> evaluate(const QString& formula, const QHash<QString, double>& values)
{
    return Reader(formula, values).read();
}

} // namespace animation
