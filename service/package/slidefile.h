// A presentation, as clients upload it and as the designs are: its parts, open for reading and change. "The slide" is the
// one that is selected, at first the first.
#pragma once

#include <QByteArray>
#include <QMap>
#include <QSizeF>
#include <QString>
#include <QStringList>

#include <pugixml.hpp>

#include <map>
#include <memory>
#include <optional>

struct Relation {
    QString id;
    QString type;   // the last part of its address: "slideLayout"
    QString target; // name of a part, or the address as written when it lies outside
    bool external = false;
};

class SlideFile
{
public:
    // Nothing when the bytes are no presentation with a slide.
    static std::optional<SlideFile> open(const QByteArray& bytes);
    QByteArray save() const; // without parts that nothing leads to

    const QStringList& slides() const { return m_slides; } // names of their parts, in their order
    void select(int index) { m_slide = m_slides[index]; }

    const QString& slide() const { return m_slide; }
    QString layout() const { return target(m_slide, "slideLayout"); }
    QString master() const { return target(layout(), "slideMaster"); }
    QSizeF size() const; // points
    pugi::xml_node shapeTree() const { return root(m_slide).child("p:cSld").child("p:spTree"); }
    int lastShapeId() const;

    // Of the slide's "p:cSld" or a shape's "p:nvPr". Names are in capitals.
    QMap<QString, QString> tags(const pugi::xml_node& owner) const;
    void setTags(pugi::xml_node owner, const QMap<QString, QString>& tags);

    // The document element. The tree belongs to the file; changes to it are saved.
    pugi::xml_node root(const QString& part) const;
    QByteArray bytes(const QString& part) const; // as they were read
    QList<Relation> relations(const QString& part) const;
    QString target(const QString& part, const QString& type) const; // of the first relation of the type
    QString targetOf(const QString& part, const QString& relationId) const;

    // Brings a part of another file along with everything it leads to, under free names. `known` maps the names
    // already brought. Relation numbers stay as they are.
    QString adopt(const SlideFile& other, const QString& part, QMap<QString, QString>& known);
    QString addPicture(const QByteArray& png); // the number of the slide's relation to it
    QString relate(const QString& part, const QString& type, const QString& target); // the new relation's number
    void unrelate(const QString& part, const QString& relationId);
    void removeUnused(); // the slide's relations to tags and pictures that it no longer names
    void removeUnusedMasters();

private:
    struct Part {
        QByteArray bytes;
        QString contentType;
        std::shared_ptr<pugi::xml_document> tree; // parsed on first use; then it stands for the bytes
    };

    static QString relationsName(const QString& part);
    std::map<QString, Part> reachedParts() const;
    QString freeName(const QString& name) const;

    mutable std::map<QString, Part> m_parts;
    QStringList m_slides;
    QString m_slide;
};
