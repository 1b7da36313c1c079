// The first number in a shape's text on its way up or down, written as it stands there. The shape itself never changes:
// the digits run on a copy in a presentation of its own.
#pragma once

#include <QString>

#include <memory>

class QPainter;
class Shape;
class _Presentation;

namespace drawing
{
struct KDrawingEnvParam;
}

namespace animation
{

struct NumberInText {
    int start = 0;
    QString text; // null when there is none
};
NumberInText firstNumber(const QString& text); // "1,250.5" is one; "1,2" are two

class RunningNumber
{
public:
    explicit RunningNumber(Shape& shape);
    ~RunningNumber();

    QString textAt(double part) const; // 0 to 1 of the number; null when the text holds none
    void show(const QString& number);
    void paint(QPainter& painter, const drawing::KDrawingEnvParam& environment) const;

private:
    NumberInText m_number;
    int m_length = 0; // of what stands there now
    std::unique_ptr<_Presentation> m_stage;
    Shape* m_copy = nullptr;
};

} // namespace animation
