// Small verbs on the XML of slides. Lengths are in points.
#pragma once

#include <QRectF>
#include <QString>

#include <pugixml.hpp>

#include <cmath>
#include <vector>

constexpr double emuPerPoint = 12700.0;

inline long emu(double points)
{
    return std::lround(points * emuPerPoint);
}

inline bool is(const pugi::xml_node& node, const char* name)
{
    return qstrcmp(node.name(), name) == 0;
}

// Sets an attribute, which may be there already.
template<class Value>
void set(pugi::xml_node node, const char* name, const Value& value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        attribute = node.append_attribute(name);
    if constexpr (std::is_same_v<Value, QString>)
        attribute.set_value(value.toUtf8().constData());
    else
        attribute.set_value(value);
}

// The last of the elements that the text describes.
pugi::xml_node appendMarkup(pugi::xml_node parent, const QString& markup);
// The elements of that name at any depth, in their order.
std::vector<pugi::xml_node> descendants(const pugi::xml_node& node, const char* name);
int positionOf(const pugi::xml_node& paragraph); // in its text, from 0

// A shape that stands in two forms, for newer and older programs, answers for the first.
pugi::xml_node shownForm(const pugi::xml_node& shape);
// Of a picture, which may have one that few programs can show, and another for the rest. Who changes it asks for the
// second: the first would show an old state, and goes.
pugi::xml_node pictureFill(const pugi::xml_node& picture);
pugi::xml_node ownPictureFill(const pugi::xml_node& picture);
std::vector<pugi::xml_node> shapesIn(const pugi::xml_node& treeOrGroup);
pugi::xml_node identityOf(const pugi::xml_node& shape);      // carries id, name, description and link
pugi::xml_node applicationPart(const pugi::xml_node& shape); // carries placeholder and tags
pugi::xml_node placeholderOf(const pugi::xml_node& shape);
pugi::xml_node linkOf(const pugi::xml_node& shape); // what a click on it does; null for nothing
int idOf(const pugi::xml_node& shape);
int lastIdIn(const pugi::xml_node& tree);                     // the largest, also of groups' members
pugi::xml_node findShape(const pugi::xml_node& tree, int id); // also in groups

pugi::xml_node frameOf(const pugi::xml_node& shape);
QRectF boxOf(const pugi::xml_node& shape); // as written at the shape itself
void setBox(pugi::xml_node shape, const QRectF& box);
// Drawn forms without measures of their own keep their points where they are, whatever size the shape gets; now they
// follow it.
void measurePaths(const pugi::xml_node& properties);

pugi::xml_node textBodyOf(const pugi::xml_node& shapeOrCell);
double fontScaleOf(const pugi::xml_node& shape);                     // by which its letters were made to fit
std::vector<pugi::xml_node> runsOf(const pugi::xml_node& paragraph); // with its fields and breaks
pugi::xml_node lettersOf(pugi::xml_node run);                        // its properties, which are made when missing
QString textOfRun(const pugi::xml_node& piece);                      // of any child of a paragraph; a break is '\v'
// Moves a child of a paragraph's, a run's or a cell's properties to where the format wants it.
pugi::xml_node putInOrder(pugi::xml_node child);
void setFill(pugi::xml_node properties, const QString& ink); // of letters or a cell; none for an empty ink
void showInOwnInk(pugi::xml_node link);                      // of letters; else they have the theme's colour for links

// "accent1", "tx1 20" (20 % lighter), "accent2 -25" (darker), "accent1 @10" (10 % opaque), or "#RRGGBB".
QString colorMarkup(const QString& ink);
// A text box without margins and with one paragraph, which holds the text.
struct TextBoxLook {
    double size = 18;
    QString ink = "tx1";
    QString align = "l";
    QString anchor = "t";
    bool bold = false;
};
pugi::xml_node appendTextBox(pugi::xml_node tree, int id, const QString& name, const QRectF& box,
                             const TextBoxLook& look, const QString& text);
