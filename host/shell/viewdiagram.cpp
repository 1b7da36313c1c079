/*
 * Follows, for one view, the shapes that share a diagram key and tells the document collection's
 * notices when that diagram is shown, left, changed or deleted. The view reports through
 * selectionChanged() and documentChanged(), which compare what they find with m_current,
 * m_isSelected and the digest in m_content. Between hold() and rebind() both return at once, so
 * that an exchange of the shapes isn't taken for a deletion.
 */
#include "host/shell/viewdiagram.h"

#include "host/addons/aibeautifytool.h"
#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"

#include <QCryptographicHash>

namespace
{

struct DigestWriter : pugi::xml_writer {
    void write(const void* data, size_t size) override { hash.addData(static_cast<const char*>(data), int(size)); }

    QCryptographicHash hash{QCryptographicHash::Md5};
};

// The digest covers the XML of the shapes in their order, so reordering them counts as a change
// too. An empty range gives the digest of no data, which can still be compared.
QByteArray contentOf(const ShapeRange& shapes)
{
    DigestWriter writer;
    for (const Shape* shape : shapes)
        shape->node().print(writer, "", pugi::format_raw);
    return writer.hash.result();
}

} // namespace

ViewDiagram::ViewDiagram(IKView& view)
    : QObject(&view)
    , m_view(view)
{
}

void ViewDiagram::tell(unsigned notice, const QString& key)
{
    DocumentCollection::instance().notices().sendNotify(notice, this, 0, key);
}

ShapeRange ViewDiagram::shapesOf(const QString& key) const
{
    IPandoAiBeautifyTool* tool = presentationTool();
    std::vector<Shape*> found;
    if (tool && !key.isEmpty() && m_view.kind() == IKView::SlideFrame && m_view.page())
        for (Shape* shape : m_view.page()->shapes().range())
            if (tool->diagramOf(*shape) == key)
                found.push_back(shape);
    return ShapeRange(found);
}

// Of all selected shapes; empty when one of them belongs to none or to another.
QString ViewDiagram::selectedDiagram() const
{
    IPandoAiBeautifyTool* tool = presentationTool();
    if (!tool || m_view.kind() != IKView::SlideFrame)
        return {};
    QString common;
    for (Shape* shape : m_view.selection().shapes()) {
        const QString key = tool->diagramOf(*shape);
        if (key.isEmpty() || (!common.isEmpty() && key != common))
            return {};
        common = key;
    }
    return common;
}

void ViewDiagram::show(const QString& unitKey)
{
    // All state is set before the notice, so that a listener that asks for current() gets the new
    // key.
    m_current = unitKey;
    m_isSelected = false;
    m_content = contentOf(shapesOf(unitKey));
    if (!m_current.isEmpty())
        tell(NotifyDiagramShown, m_current);
}

void ViewDiagram::clear()
{
    m_isSelected = false;
    // The key is emptied before the notice goes out: a clear() called by a listener then finds
    // nothing to tell.
    if (const QString former = std::exchange(m_current, {}); !former.isEmpty())
        tell(NotifyDiagramLeft, former);
}

void ViewDiagram::reset()
{
    if (!m_resetForbidden)
        clear();
}

void ViewDiagram::release()
{
    // Unlike clear(), this sends no notice.
    m_current.clear();
    m_isSelected = false;
}

void ViewDiagram::update()
{
    if (kxApp)
        kxApp->deferredEvents()->wake();
}

bool ViewDiagram::selectById(const QString& id)
{
    return m_view.editContext().select(id);
}

bool ViewDiagram::rebind(const QString& key)
{
    const ShapeRange shapes = shapesOf(key);
    if (shapes.count() > 0) {
        m_current = key;
        m_content = contentOf(shapes);
        // The hold is still on here, so a selectionChanged() that comes from setting the shapes is
        // ignored. It ends below even when no shape has the key; the former key then stays.
        m_isSelected = succeeded(m_view.selection().setShapes(shapes));
    }
    m_isHeld = false;
    return shapes.count() > 0;
}

QRectF ViewDiagram::rectangle() const
{
    return shapesOf(m_current).outerRectangle();
}

void ViewDiagram::selectionChanged()
{
    if (m_isHeld)
        return;
    const QString selected = selectedDiagram();
    if (selected.isEmpty()) {
        // A diagram that was shown without being selected stays when the selection holds none.
        if (!m_isSelected)
            return;
        if (shapesOf(m_current).count() == 0)
            tell(NotifyDiagramDeleted, m_current);
        return reset();
    }
    if (selected != m_current || !m_isSelected)
        show(selected);
    // show() has just set this to false, so it must come after it.
    m_isSelected = true;
}

void ViewDiagram::documentChanged()
{
    if (m_isHeld || m_current.isEmpty())
        return;
    const ShapeRange shapes = shapesOf(m_current);
    const QByteArray content = contentOf(shapes);
    if (content == m_content)
        return;
    // Remembering the new digest first makes each change, and a deletion, count once.
    m_content = content;
    if (shapes.count() > 0)
        return tell(NotifyDiagramChanged, m_current);
    tell(NotifyDiagramDeleted, m_current);
    if (m_isSelected)
        clear();
}
