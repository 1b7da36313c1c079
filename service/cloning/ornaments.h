// Shapes on their way from a presentation into a theme made of it.
#pragma once

#include "service/cloning/sourcedeck.h"

class OrnamentCopier
{
public:
    // `page`: the part of the theme that takes them.
    OrnamentCopier(const SlideFile& source, SlideFile& theme);

    void copyGround(const PageLook& look, const QString& page);
    // Behind all that the page has. Links, other tags than that of the client's original, and names go.
    void copy(const PageLook& look, const QVector<Ornament>& ornaments, const QString& page);
    void copyFormats(const QString& sourceTheme); // the fills and lines that styles refer to
    // As the theme's own colour where it has that one.
    QString inkOf(const QColor& color) const;

private:
    static void leavePlace(const pugi::xml_node& copy);
    void bringPictures(const pugi::xml_node& copy, const QString& from, const QString& page);
    void recolour(const pugi::xml_node& copy, const Theme& from) const;
    void keepOriginalsMark(const pugi::xml_node& copy, const Ornament& ornament, const QString& page);

    const SlideFile& m_source;
    SlideFile& m_file;
    const Theme m_theme;
    QMap<QString, QString> m_brought;
};
