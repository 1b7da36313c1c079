// What slides, layouts, masters and notes pages share: a page with shapes, a background, tags and colours.
#pragma once

#include "host/document/model.h"
#include "host/document/shaperange.h"
#include "host/document/tags.h"
#include "host/drawing/theme.h"

#include <QSizeF>

#include <functional>

class _Master;
class Shapes;

enum class PageKind { Slide, Layout, Master, Notes };

class SlideBase : public AbstractModel
{
public:
    ~SlideBase() override;

    package::Part* part() const { return node() ? m_part : nullptr; }
    virtual PageKind kind() const = 0;
    virtual int id() const = 0; // -1 when free
    virtual QString name() const;
    virtual HRESULT setName(const QString& name);
    virtual SlideBase* parentPage() const = 0; // slide → layout → master → null: where looks are inherited from
    _Master* master() const;

    Shapes& shapes();
    Tags& tags();
    pugi::xml_node shapeTree() const; // p:spTree
    // A shape's id: the file's own, or a fresh one when another shape of the page came first with it.
    int shapeId(pugi::xml_node shape) const;
    pugi::xml_node shapeWithId(int id) const; // at any group depth
    QSizeF size() const;                      // points

    ShapeRange GetHeadersFooters(); // its date, footer, number and header placeholders

    // One item that has only fill, effects and a style; its size is the page's.
    ShapeRange background();
    int followMasterBackground() const;             // -1 / 0
    HRESULT setFollowMasterBackground(bool follow); // false copies the seen background to the page
    int displayMasterShapes() const;
    HRESULT setDisplayMasterShapes(bool display);

    // Colours as seen on this page: own override first, then the layout's, then the master's.
    const drawing::SchemeColorMapping& colorMapping() const;
    HRESULT setColorMapping(const drawing::SchemeColorMapping& mapping);
    HRESULT dropColorMapping(); // follow the master again
    bool hasOwnColorMapping() const;
    const drawing::ThemeColorScheme& colorScheme() const;
    HRESULT setColorScheme(const drawing::ThemeColorScheme& scheme); // master: the theme; others: an own scheme
    bool hasOwnColorScheme() const;
    HRESULT dropColorScheme(); // follow the master again
    drawing::IThemeAgent& themeAgent();
    // A change of theme, mapping or master shows in this number, and so in every cache that depends on looks.
    quint64 lookRevision() const;

protected:
    SlideBase(_Presentation& presentation, package::Part& part);

private:
    friend class Shapes;
    struct Private;
    const std::vector<pugi::xml_node>& topShapes() const;

    package::Part* m_part;
    std::unique_ptr<Private> d;
};

// All top-level shapes of a page, from the back; numbers from 1.
class Shapes
{
public:
    explicit Shapes(SlideBase& page);

    SlideBase& page() const { return m_page; }
    int count() const;
    Shape* item(int number) const;
    Shape* item(const QString& name) const; // first with exactly this name
    ShapeRange range() const;
    Shape* findById(int id) const; // at any group depth

    // New shapes, last in the order. Null on failure. Points.
    Shape* addShape(const QString& preset, float left, float top, float width, float height);
    Shape* addTextBox(float left, float top, float width, float height);
    Shape* addLine(float x1, float y1, float x2, float y2);
    Shape* addTable(int rows, int columns, float left, float top, float width, float height);
    // A side of -1 = natural size, shrunk to the page when larger and centred. Links are refused.
    Shape* addPicture(const QString& path, float left, float top, float width = -1, float height = -1);
    Shape* addPicture(const QByteArray& bytes, float left, float top, float width = -1, float height = -1);
    Shape* addPicture(const drawing::PictureAtomPtr& atom, const QRectF& frame);
    Shape* createPicture(const drawing::PictureAtomPtr& atom); // natural size, whatever the page's
    ShapeRange paste();                                        // what the private buffer holds, with its look

private:
    Shape* insert(const std::function<QByteArray()>& xml, const std::function<void(Shape&)>& finish = {});

    SlideBase& m_page;
};
