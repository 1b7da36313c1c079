// How much room texts take, by the widths of the real fonts. Each text is measured once, whatever its size.
#pragma once

#include <QHash>
#include <QString>
#include <QVector>

#include <unordered_map>

struct Face {
    QString latin;
    QString eastAsian;
    bool bold = false;
};

class Measure
{
public:
    // In points, for letters of one point.
    struct Text {
        struct Word {
            double width = 0;
            double blank = 0; // behind it
            int length = 0;   // in letters, with that
        };
        QVector<Word> words;
        double lineHeight = 1.2;

        double widestWord() const;
        double width() const;            // in one line
        int linesIn(double width) const; // words that are wider are broken
        double lastLineIn(double width) const;
    };

    const Text& of(const QString& text, const Face& face);
    QStringList rowsIn(double width, const QString& text, const Face& face); // words that are wider stay whole

private:
    std::unordered_map<QString, Text> m_known;
};
