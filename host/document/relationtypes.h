// Types of the relationships and parts that this folder makes.
#pragma once

#include <QString>

namespace relation
{

// The strings below that start with base are built from it when the program starts. It has to stay
// above them, since inline variables of one file are initialised in the order they are written. A
// static object in another source file may run earlier and find them still empty.
inline const QString base = QStringLiteral("http://schemas.openxmlformats.org/officeDocument/2006/relationships/");
// Comes out as the whole of base, closing slash included, followed by "slide".
inline const QString slide = base + "slide";
inline const QString slideLayout = base + "slideLayout";
inline const QString slideMaster = base + "slideMaster";
inline const QString theme = base + "theme";
inline const QString themeOverride = base + "themeOverride";
inline const QString notesSlide = base + "notesSlide";
inline const QString notesMaster = base + "notesMaster";
inline const QString commentAuthors = base + "commentAuthors";
// Written out in full because it doesn't begin with base.
inline const QString authors = QStringLiteral("http://schemas.microsoft.com/office/2018/10/relationships/authors");
inline const QString extendedProperties = base + "extended-properties";
inline const QString customProperties = base + "custom-properties";
inline const QString thumbnail =
    QStringLiteral("http://schemas.openxmlformats.org/package/2006/relationships/metadata/thumbnail");

} // namespace relation

namespace content
{

// Ends in a dot, so each suffix follows directly: "slide+xml" gives a type that ends in
// "presentationml.slide+xml".
inline const QString pages = QStringLiteral("application/vnd.openxmlformats-officedocument.presentationml.");
inline const QString presentation = pages + "presentation.main+xml";
inline const QString slide = pages + "slide+xml";
inline const QString slideLayout = pages + "slideLayout+xml";
inline const QString slideMaster = pages + "slideMaster+xml";
inline const QString notesSlide = pages + "notesSlide+xml";
inline const QString notesMaster = pages + "notesMaster+xml";
// Lies outside the presentationml family, so pages can't serve as its prefix.
inline const QString theme = QStringLiteral("application/vnd.openxmlformats-officedocument.theme+xml");
inline const QString themeOverride = QStringLiteral("application/vnd.openxmlformats-officedocument.themeOverride+xml");
inline const QString customProperties =
    QStringLiteral("application/vnd.openxmlformats-officedocument.custom-properties+xml");

} // namespace content
