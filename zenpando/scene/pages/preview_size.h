#pragma once

#include <QSize>
#include <QVariantMap>

// Of the pictures that a page asks for: "width" and "height", else large ones for "templateScreenType".
inline QSize previewSizeIn(const QVariantMap& arguments)
{
    constexpr int fourToThree = 1;
    const int width = arguments.value(QStringLiteral("templateScreenType"), 2).toInt() == fourToThree ? 982 : 1310;
    return {arguments.value(QStringLiteral("width"), width).toInt(),
            arguments.value(QStringLiteral("height"), 737).toInt()};
}
