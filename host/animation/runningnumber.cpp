/*
 * Finds the first number in a shape's text and lets a copy of the shape show other numbers in its
 * place. The constructor notes the number and puts the copy on a slide of a separate presentation;
 * after that textAt() works out the digits, show() writes them into the copy and paint() draws it.
 * Without a number or a copy, textAt() gives null and the other two do nothing.
 */
#include "host/animation/runningnumber.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/rendermodel.h"
#include "host/text/textbody.h"

#include <QLocale>
#include <QRegularExpression>

#include <algorithm>

namespace animation
{

NumberInText firstNumber(const QString& text)
{
    // A comma joins only when exactly three digits follow and fewer than four stand before it:
    // "12345,678" gives "12345".
    static const QRegularExpression number(QStringLiteral(R"(\d+(?:(?<!\d{4}),\d{3}(?!\d))*(?:\.\d+)?)"));
    const QRegularExpressionMatch found = number.match(text);
    return found.hasMatch() ? NumberInText{found.capturedStart(), found.captured()} : NumberInText();
}

RunningNumber::RunningNumber(Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    m_number = body ? firstNumber(body->text()) : NumberInText();
    m_length = m_number.text.size();
    if (m_number.text.isNull())
        return;
    m_stage = _Presentation::createLike(shape.presentation());
    const SlideRange slides = m_stage ? m_stage->slides().add(1, LayoutBlank) : SlideRange();
    ShapeRange copies;
    if (slides.count() == 1 && succeeded(ShapeRange({&shape}).copyTo(*slides.item(1), ShapeRange::KeepLook, &copies)))
        m_copy = copies.item(1);
}

RunningNumber::~RunningNumber() = default;

QString RunningNumber::textAt(double part) const
{
    if (!m_copy)
        return {};
    QString digits = m_number.text;
    // "1,250.5" keeps its commas and one decimal: a part of 0.2 gives "250.1", 0.8 gives
    // "1,000.4".
    const bool isGrouped = digits.contains(QLatin1Char(','));
    const int point = digits.indexOf(QLatin1Char('.'));
    const int decimals = point < 0 ? 0 : digits.size() - point - 1;
    const double value = digits.remove(QLatin1Char(',')).toDouble() * std::clamp(part, 0.0, 1.0);
    QString text = QLocale(QLocale::English, QLocale::UnitedStates).toString(value, 'f', decimals);
    return isGrouped ? text : text.remove(QLatin1Char(','));
}

void RunningNumber::show(const QString& number)
{
    text::TextBody* body = m_copy ? m_copy->drawing().textBody() : nullptr;
    // The length changes only after a successful replacement, so the next call replaces just the
    // digits that stand there.
    if (body && succeeded(body->replace(m_number.start, m_length, number)))
        m_length = number.size();
}

void RunningNumber::paint(QPainter& painter, const drawing::KDrawingEnvParam& environment) const
{
    if (m_copy)
        drawing::DefaultRenderModel(m_copy->drawing()).draw(painter, environment);
}

} // namespace animation
