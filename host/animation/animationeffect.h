// One effect of a slide's timeline: what moves, when, and by which behaviours. Its object stays the same as long as the
// effect lives, wherever it stands in its sequence.
#pragma once

#include "host/animation/presets.h"
#include "host/animation/timingtree.h"
#include "host/document/model.h"
#include "host/drawing/color.h"

#include <QHash>
#include <QString>

class AnimationEffect;
class Shape;
class SlideBase;

namespace animation
{

enum class BehaviourType : int {
    Other = 0,
    Motion = 1,
    Color = 2,
    Scale = 3,
    Rotation = 4,
    Property = 5,
    Command = 6,
    Filter = 7,
    Set = 8
};

enum class Property : int {
    None = 0,
    X = 1,
    Y = 2,
    Width = 3,
    Height = 4,
    Opacity = 5,
    Rotation = 6,
    Color = 7,
    Visibility = 8,
    TextColor = 101,
    FillColor = 1005,
    FillShown = 1006,
    LineColor = 1009,
    LineShown = 1010
};

// A value of a property animation at a point of its time. The text is a formula: "#ppt_x" is where the shape stands, in
// parts of the slide's width, "ppt_x" where earlier effects have left it.
struct AnimationPoint {
    double time = 0; // 0 to 1
    QString value;
};

} // namespace animation

class AnimationBehaviour : public AbstractModel
{
public:
    AnimationBehaviour(_Presentation& presentation, pugi::xml_node node)
        : AbstractModel(presentation, node)
    {
    }

    animation::BehaviourType type() const;
    animation::Property property() const; // the first, where there are several
    HRESULT setProperty(animation::Property property);

    float duration() const; // seconds
    float delay() const;
    HRESULT setDuration(float seconds);
    HRESULT setDelay(float seconds);

    // Of property animations.
    int pointCount() const;
    animation::AnimationPoint point(int index) const; // from 0
    HRESULT appendPoint(double time, const QString& value);
    HRESULT setPointValue(int index, const QString& value);

    QString path() const; // of a motion: "M 0 0 L 0.25 0"
    HRESULT setPath(const QString& path);

    // What a colour, set or property behaviour ends with. Others refuse it.
    bool hasColor() const;
    drawing::Color color() const;
    HRESULT setColor(const drawing::Color& color);

    // Whether the fill or line shows from now on: of set behaviours for that. Others refuse it.
    bool isOn() const;
    HRESULT setSwitch(bool on);

    // Values that callers store here; they have no effect.
    void setAttribute(int id, qint64 value) { m_attributes[id] = value; }
    qint64 attribute(int id) const { return m_attributes.value(id); }

private:
    AnimationEffect* effect() const;
    pugi::xml_node times() const;
    HRESULT change(const std::function<HRESULT()>& edit);
    HRESULT setTime(float seconds, const std::function<void(long long)>& write);

    QHash<int, qint64> m_attributes;
};

class AnimationEffect : public AbstractModel
{
public:
    AnimationEffect(SlideBase& page, pugi::xml_node node);
    static AnimationEffect* of(SlideBase& page, pugi::xml_node node);

    SlideBase& page() const { return m_page; }
    animation::EffectType type() const;
    animation::EffectClass effectClass() const;
    bool isMediaCall() const; // starts or stops a film or sound

    Shape* target() const;            // null only when the effect is free
    HRESULT setTarget(Shape& target); // of the same page
    int paragraph() const;            // the first that it moves by itself, from 0; −1 = the whole shape

    animation::Trigger triggerType() const;
    HRESULT setTriggerType(animation::Trigger trigger);
    // Seconds, 0 to 9999. The behaviours keep their shares of a new duration.
    float duration() const;
    float delay() const;
    HRESULT setDuration(float seconds);
    HRESULT setDelay(float seconds);
    // It begins slowly; it ends slowly.
    bool firstSwitch() const;
    bool secondSwitch() const;
    HRESULT setFirstSwitch(bool on);
    HRESULT setSecondSwitch(bool on);
    HRESULT setDirection(animation::Direction direction); // E_NOTIMPL for effects that have none

    // What makes it up; positions from 0.
    int count() const;
    AnimationBehaviour* item(int position) const;
    AnimationBehaviour* insertProperty(int position); // animates nothing yet
    HRESULT removeItem(int position);

private:
    friend class AnimationBehaviour;
    pugi::xml_node times() const;
    pugi::xml_node list() const;
    HRESULT change(const std::function<HRESULT()>& edit);

    int targetId() const;

    SlideBase& m_page;
    int m_formerTarget = 0; // for as long as no behaviour is left that names it
};
