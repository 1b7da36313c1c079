// Colours that speak for themselves: samples with their codes, those that words name, levels from green to red, and
// warnings with the frame, the ground and the words that go with them.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class NamedColors;

namespace colored
{

// Of the series of a chart: those of a scale from red to green, or a red one among calm ones or others in one hue. By
// their numbers.
std::vector<size_t> speakingAmong(const std::vector<Paint>& series, const Dress& dress);

// That grow from green over yellow to red, or the other way.
Things barsOfScales(const std::vector<Thing>& things);

// Equal ones with words that get hotter from yellow or orange to red, each in a colour of its own.
Things runsOfHeat(const std::vector<Thing>& things);

bool isReddish(QRgb color);
bool isOfMarker(QRgb color); // the yellow of such a pen

} // namespace colored

class SignalColors
{
public:
    // `signs`: red ones that are like nothing else on the slide.
    SignalColors(const std::vector<colored::Thing>& things, const colored::Dress& dress, const NamedColors& named,
                 const std::vector<const colored::Thing*>& signs);

    bool isOne(const colored::Thing& thing) const;

private:
    void findSamples();
    void findNamedColors(const NamedColors& named);
    void findLevels();
    void addLevels(const std::vector<const colored::Thing*>& things);
    void addLampsBeside(const std::vector<const colored::Thing*>& levels);
    void findTrafficSigns();
    void findWarnings(const std::vector<const colored::Thing*>& signs);
    bool isWarningFrame(const colored::Thing& thing) const;
    bool isRedNotice(const colored::Thing& thing) const;
    bool isYellowNote(const colored::Thing& thing) const;
    void add(const colored::Thing& thing);

    const std::vector<colored::Thing>& m_things;
    const colored::Dress& m_dress;
    std::vector<const colored::Thing*> m_found;
};
