// What a new presentation holds: one design with eleven layouts. Its title slide is added by Slides::addFresh.
#pragma once

#include <QByteArray>
#include <QSizeF>

#include <string_view>

class SlideBase;

namespace package
{
class Package;
}

void fillBlankPackage(package::Package& package); // an empty one

// Tags by which an untouched first slide, and the default design's master, are known.
void markAsDefaultBlank(SlideBase& page);

// The layout of a code as a new presentation has it, for a page of this size in points. Empty for an unknown code.
QByteArray defaultLayoutXml(int code, const QSizeF& page);
int layoutCodeOfType(std::string_view type); // as the file names it
