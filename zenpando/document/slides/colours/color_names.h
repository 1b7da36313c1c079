// By which names a page calls the colours of its theme, made ready for another theme: names that look alike in one are
// far apart in the next. All calls stand inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <QColor>
#include <QSet>
#include <QVector>

#include <map>
#include <string>

class SlideBase;

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

// Whatever names one of several equal accents names the same one from now on, so that it keeps sharing its colour with
// the others. Nothing looks different. Charts and smart art give their parts colours in turn, and stay. `seen` tells
// the colours: the page itself, or the one that it was copied from. Of a scheme that is to come, the first of these
// accents is chosen that is as grey or coloured, and bears white letters as well or badly. An accent that looks like
// the page's colour for texts or for its ground takes that name, as long as there are others.
HRESULT joinEqualAccents(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming = {});

// In some decks "dark 1" is white and "light 1" is for letters, or "light 2" is dark. These take the other name, for a
// scheme that has them the usual way round and is to come next.
HRESULT nameByLightness(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming);

// Some decks keep a strong colour among those for grounds and letters, for a cover or a gradient. Where the scheme that
// is to come next has a dark or pale one there, the first accent takes its place.
HRESULT nameByStrength(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming);

// What was given by hand a strong colour of the theme, or nearly so, takes its name: it belongs to what changes with
// the theme. So does an area in a tint that was mixed from one and white. Words take the names for texts first.
// Pictures, marked letters, effects and logos of layouts keep theirs, as do the others: colours that were unlike the
// theme in which they were chosen. They may look like one that is only tried. Those known from earlier changes aren't
// looked at; new ones join the list.
HRESULT nameLikeTheme(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming, const QSet<QRgb>& known,
                      QSet<QRgb>& others);

// How fills and words in a colour that was given by hand call it from now on. Logos of layouts keep theirs.
struct GivenName {
    std::string ofFill;
    std::string ofText;
    int darker = 0; // percent, of fills
    int paler = 0;  // the same; words keep theirs
};
HRESULT giveNames(SlideBase& page, const std::map<QRgb, GivenName>& names);

// All that were given by hand, with how often; and how many things name an accent.
std::map<QRgb, int> colorsByHand(SlideBase& page);
int accentsNamed(SlideBase& page);

// Whether a colour that was given by hand would take such a name.
bool isLikeTheme(QRgb color, bool isText, const drawing::SchemeColorInterpreter& theme);

// A ground that runs from a colour of the theme to fixed ones in another hue becomes one in shades of the former, which
// will be about as light as they are now. So will a black or grey of the theme itself.
HRESULT joinGroundGradient(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming);

// After a change from the former scheme: half as light as a plain black is a grey, beside a dark blue it is a strong
// blue. What was grey becomes nearly so again.
HRESULT keepGreysQuiet(SlideBase& page, const QVector<QColor>& former);

// After such a change: a grey for letters, made of the dark colour for texts, stays as dark as it was. Half as light as
// a brown is a pale brown.
HRESULT keepLettersDark(SlideBase& page, const QVector<QColor>& former);

// In the page's own ground. A gradient's other colours keep their names.
HRESULT renameInGround(SlideBase& page, drawing::Color::SchemeColor former, const std::string& name);

bool isStrongColor(const QColor& color, double darkest = 0.4); // neither dark nor pale nor grey
bool shinesAsGround(const QColor& color); // or a dark olive, which does so more than a navy that is as light

} // namespace BEAUTIFYDOCUMENT
