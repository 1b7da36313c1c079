// A presentation built in a line or two, for tests:
//
//     Deck source = deck().slide().shape("Title").tagged("kind", "a").fill(accent(1));
//
// Copies of a deck are the same presentation. It is hidden unless it is made by shownDeck().
#pragma once

#include "host/document/presentation.h"
#include "host/document/sections.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/color.h"

#include <QImage>

class Deck
{
public:
    explicit Deck(std::shared_ptr<_Presentation> presentation);

    // Builders. Each works on the slide and shape that were added last.
    Deck& slide(int layoutCode = LayoutBlank);
    Deck& shape(const QString& name = QStringLiteral("Shape")); // a rectangle
    Deck& textBox(const QString& text);
    Deck& picture(const QImage& image);
    Deck& at(float left, float top, float width, float height);
    Deck& text(const QString& text);
    Deck& tagged(const QString& name, const QString& value); // the shape; the slide as long as it has none
    Deck& fill(const drawing::Color& color);
    Deck& theme(const QString& name); // "dark": light text on a dark background

    // What was built.
    _Presentation& presentation() const { return *m_presentation; }
    Slides& slides() const { return m_presentation->slides(); }
    Designs& designs() const { return m_presentation->designs(); }
    TransactionTool& tool() const { return m_presentation->transactionTool(); }
    Selection& selection() const { return m_presentation->selection(); }
    _Slide& on(int number) const;              // the slide with this number
    Shape& shape(int slide, int number) const; // from 1, from the back
    Shape& lastShape() const { return *m_shape; }
    QImage painted(int slide) const;
    QByteArray saved() const; // the whole file
    Deck reopened() const;

private:
    std::shared_ptr<_Presentation> m_presentation;
    _Slide* m_slide = nullptr;
    Shape* m_shape = nullptr;
};

Deck deck();      // a new presentation without slides
Deck shownDeck(); // one with a window, as far as notices and open documents go; stays until the program ends
Deck deckFrom(const QByteArray& bytes, const QString& password = {});

drawing::Color accent(int number); // 1 to 6

// An object of a program that nobody knows, in the corner. Points.
void addObject(_Slide& slide, const QString& name, int side);

QImage plainImage(const QColor& color, int width = 40, int height = 30);
QByteArray pngOf(const QImage& image);

// The parts of a saved file by name, unpacked.
QMap<QString, QByteArray> partsOf(const QByteArray& file);
