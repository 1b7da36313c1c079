// What a presentation looks like, page by page: the ground, what decorates it, and the title.
#pragma once

#include "service/package/theme.h"
#include "service/reading/reading.h"

#include <optional>

enum class PageKind { Cover, Contents, Section, Text, End };

// A shape or picture that belongs to the look, not to what is said.
struct Ornament {
    pugi::xml_node shape;
    QString part; // that it stands in
    QRectF box;
};

struct TitleLook {
    QRectF box;
    double size = 0; // points
    QColor ink;
    QString align = "l";
    QString anchor = "ctr";
    bool isBold = false;
};

struct PageLook {
    QString groundPart;          // the one whose background is seen; empty for none
    QColor ground;               // in its place
    QVector<Ornament> ornaments; // from the back to the front
    std::optional<TitleLook> title;
    Theme theme; // that all these colours are meant in
};

struct SourceSlide {
    SlideFile file; // with this slide selected
    SlideContent content;
    Reading reading;
    PageKind kind = PageKind::Text;
    Theme theme;
    QVector<Ornament> behind; // of its master and layout
    QVector<Ornament> own;    // its own shapes and pictures without words
    QStringList signatures;   // of `own`: equal for those that stand alike
};

class SourceDeck
{
public:
    explicit SourceDeck(const SlideFile& file);

    const QVector<SourceSlide>& slides() const { return m_slides; }
    QSizeF size() const { return m_file.size(); }
    // Kinds without a slide get the look of a layout that was made for them, or of the kind that is nearest.
    PageLook look(PageKind kind) const;
    // The slide that most others of its kind look like. Null when there is none.
    const SourceSlide* exampleOf(PageKind kind) const;

private:
    PageLook lookOf(const SourceSlide& slide) const;
    std::optional<PageLook> lookOfLayout(PageKind kind) const;
    bool isRepeated(const SourceSlide& slide, const QString& signature) const;

    SlideFile m_file;
    QVector<SourceSlide> m_slides;
};

QVector<Ornament> ornamentsOf(const SlideFile& file, const QString& part); // of a master or a layout
bool hasWords(const pugi::xml_node& shape);
