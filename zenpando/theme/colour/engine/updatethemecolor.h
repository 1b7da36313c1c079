// All ways in which the engine changes a colour of one shape, cell or chart element. What has no plain colour or
// gradient stays, and so does all whose ground can't be told. A text that inherits its colour keeps it while it can be
// read.
#pragma once

#include "zenpando/theme/colour/engine/changethemecolorcontext.h"
#include "zenpando/theme/colour/engine/color_selectors.h"

namespace theme_color
{

class UpdateThemeColor
{
public:
    UpdateThemeColor(ChangeThemeColorContext& context, IShapeFillAgent& agent)
        : m_context(context)
        , m_agent(agent)
    {
    }

    // Fills and lines. They answer whether there is a new colour.
    bool toBackgroundColor();                                  // plain colours only
    bool toContrastColor(FillPart part, const Ground& ground); // plain colours only: a shade of accent 1
    bool byHueMap(FillPart part);
    bool toIndex(int index); // in its present brightness
    // Of the two the one that stands out. Answers it, or 0 when nothing was chosen.
    int toIndexByContrast(FillPart part, int preferred, int fallback, const Ground& ground);

    // Texts. With recolour, accents count as not fitting any more.
    void updateTextColor(const Ground& ground, bool recolour); // keeps highlighted words
    void toTextColor(const Ground& ground, bool recolour);
    void keepTextReadable(const Ground& ground, float contrast = drawing::visibleContrast); // changes nothing else
    void textToIndex(FillPart part, int index, const Ground& ground);
    void checkTextContrast(const Ground& ground); // another shade where it is needed

private:
    using Choice = std::function<ColorFillRecord(IShapeColorSelector& selector)>;
    using RunChoice = std::function<ColorFillRecord(IShapeColorSelector& selector, const ColorClusters& ground)>;
    struct RunRules {
        FillPart part = FillPart::Text;
        bool recolour = true;
        bool keepsReadable = false; // also runs with a colour of their own
        float contrast = drawing::visibleContrast;
    };

    bool change(FillPart part, const Choice& choose);
    void changeRuns(const TextRuns& runs, const ColorClusters& ground, const RunRules& rules, const RunChoice& choose);
    void changeText(const Ground& ground, const RunRules& rules, const RunChoice& choose);

    ChangeThemeColorContext& m_context;
    IShapeFillAgent& m_agent;
};

} // namespace theme_color
