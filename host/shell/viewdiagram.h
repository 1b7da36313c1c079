// The diagram that a view follows: shapes that an add-on knows as one thing, by a key. The application asks it for the
// selected shapes; add-ons may show another one. It draws nothing. Filters of the document collection hear of it, and
// an add-on keeps a bar beside it.
#pragma once

#include <QByteArray>
#include <QObject>
#include <QRectF>
#include <QString>

class IKView;
class ShapeRange;

// The object is the view's diagram, the text its key.
enum DiagramNotice : unsigned {
    NotifyDiagramShown = 4688,
    NotifyDiagramIsReplaced = 4693, // by another style or number of items
    NotifyDiagramWasReplaced = 4694,
    NotifyDiagramDeleted = 4695,
    NotifyDiagramChanged = 4696,
    NotifyDiagramLeft = 4697
};

class ViewDiagram : public QObject
{
    Q_OBJECT

public:
    explicit ViewDiagram(IKView& view);

    void show(const QString& unitKey);
    void clear();
    void reset(); // back to nothing, unless that is forbidden just now
    void forbidReset(bool forbid) { m_resetForbidden = forbid; }
    QString current() const { return m_current; }
    void update();
    bool selectById(const QString& id);

    // While another diagram takes its place, nothing that happens to the shapes counts. False: the view's slide has
    // none of that key.
    void hold() { m_isHeld = true; }
    bool rebind(const QString& key);
    void release();

    QRectF rectangle() const; // around its shapes, in twips of the slide; null without any

    // From the view.
    void selectionChanged();
    void documentChanged();

signals:
    void mouseDown();

private:
    ShapeRange shapesOf(const QString& key) const;
    QString selectedDiagram() const;
    void tell(unsigned notice, const QString& key);

    IKView& m_view;
    QString m_current;
    QByteArray m_content;      // of its shapes, as they were last seen
    bool m_isSelected = false; // it came with the selection, and goes with it
    bool m_isHeld = false;
    bool m_resetForbidden = false;
};
