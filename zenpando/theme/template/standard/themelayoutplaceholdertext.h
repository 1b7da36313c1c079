// The prompt of a layout's placeholder that was made of a user's text box: one that takes about as much room.
#pragma once

#include <QStringList>

class Shape;

namespace theme_template
{

class ThemeLayoutPlaceholderText
{
public:
    // Empty for units that have no prompts. A text that is one of them stays.
    QString promptFor(const QString& slideType, const QString& unitType, const QString& unitSubtype,
                      const QString& text) const;
    QString promptForShape(const QString& slideType, Shape& shape, const QString& text) const;

private:
    static QStringList specialPrompts(const QString& unitType, const QString& unitSubtype);
    static QStringList promptsOf(const QString& slideType, const QString& unitType, const QString& unitSubtype);
    static QString choosePrompt(const QStringList& candidates, int width); // of two as near, the shorter
};

} // namespace theme_template
