// What is to be seen of the texts of a page.
#pragma once

#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/drawing/elements.h"

#include <QHash>
#include <QString>

#include <functional>
#include <map>
#include <optional>
#include <vector>

class Shape;
class SlideBase;
class Table;

namespace text
{
class TextBody;
}

namespace BEAUTIFYDOCUMENT::readable
{

// A stretch of text in one colour, with what is to be seen behind it.
struct SeenRun {
    Shape* shape;
    TextRun run;
    QString paragraph;
    int number;   // among equal paragraphs
    int position; // in the paragraph
    std::vector<QRgb> ground;
    float mark = 0; // how far its highlight stands out from the rest, as a contrast
};

class TextReader
{
public:
    explicit TextReader(SlideBase& page, const TextContrasts& before = {}); // parted as the colours were

    const std::vector<SeenRun>& runs() const { return m_runs; }
    struct SmartArtText {
        std::vector<QRgb> ground;
        std::optional<float> contrast; // of a plain colour
    };
    const std::map<Shape*, std::vector<SmartArtText>>& smartArts() const { return m_smartArts; }
    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }

private:
    void readSmartArt(Shape& art);
    void readCells(const Table& table, const TextContrasts& before);
    void readText(Shape& shape, const TextContrasts& before);
    float contrastOfHighlight(const Shape& shape, const text::TextBody& body, TextRun run) const;
    TextRuns splitAtGrounds(const Shape& shape, const text::TextBody& body, const TextRun& run) const;
    TextRuns splitAtLastWord(const Shape& shape, const text::TextBody& body, const TextRun& run) const;
    std::vector<QRgb> groundOf(const Shape& shape, const text::TextBody& body, const TextRun& run) const;

    SlideBase& m_shownOn;
    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
    QHash<QString, int> m_counts; // of equal paragraphs
    double m_lowered = 0;         // twips; of the cell that is read
    std::vector<SeenRun> m_runs;
    std::map<Shape*, std::vector<SmartArtText>> m_smartArts;
};

float contrastOf(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme);
Font fontOf(const SeenRun& seen);

// By other texts, as far as these are meant to be seen.
bool isCovered(const SeenRun& seen, const TextReader& reader,
               const std::function<bool(const SeenRun&)>& isMeantToBeSeen);

constexpr float tolerance = 0.95f; // a contrast that is so much of the former one is as good

const TextContrasts::Stretch* formerOf(const SeenRun& seen, const TextContrasts& before);

} // namespace BEAUTIFYDOCUMENT::readable
