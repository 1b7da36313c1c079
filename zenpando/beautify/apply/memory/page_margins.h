// What a look has drawn at the left of its pages, or somebody right before their titles, keeps titles, texts and
// pictures far from there. Under the next look, which may have nothing in its place, they go out to its own margins:
// texts and tables get wider, all else keeps its form. What filled the room below a title takes the middle of the new
// one.
#pragma once

#include <QHash>
#include <QRectF>

#include <optional>
#include <vector>

class Shape;
class _Slide;

class PageMargins
{
public:
    explicit PageMargins(_Slide& slide);

    void widen(_Slide& slide); // inside the caller's step; not where things would cover each other

private:
    enum Role {
        Fixed,   // it has a place of its own, whatever stands beside it
        InPlace, // the layout had a place for it
        Free
    };
    enum class Goes { AsFigure, InLine, TitleAlone };             // what stands below a title
    static constexpr double nearlyInLine = 12, clearlyAside = 36; // points: a text begins a little right of its frame
    static constexpr double closeTogether = 24; // points: a thing and its caption, or parts of a column
    struct Span {
        double from;
        double to;
        double length() const { return to - from; }
    };
    struct Item {
        Shape* shape;
        QRectF seen;
        Role role;
        bool isText = false;
        double start = 0; // of its lines, at the left
        double end = 0;   // of its frame, which its lines may not have reached
        bool isTitle = false;
        bool isElastic = false;
    };
    static bool isRigid(const Item& item) { return !item.isElastic && item.role != Fixed; }
    static std::optional<Span> sidesOf(_Slide& slide);   // between which the layout has its titles
    std::optional<Span> roomOfMark(_Slide& slide) const; // to the title's words; none unless the mark has gone
    const Shape* titleOn(_Slide& slide) const;           // null for none
    std::vector<Item> itemsOn(_Slide& slide) const;
    static void beginWithDrawings(std::vector<Item>& items);
    bool isElastic(const Item& item, const std::vector<Item>& items) const;
    bool isTakenByLogo(const std::vector<Item>& items) const;
    Span widestGap(const std::vector<Item>& items) const;
    bool partsTextFromMargin(const Span& gap, const std::vector<Item>& items) const;
    bool isAloneAtRight(const Item& item, const std::vector<Item>& items) const;
    bool hasTextBeside(const std::vector<Item>& items) const;
    static std::vector<Span> columnsOf(const std::vector<Item>& items);
    static bool isEvenRow(const std::vector<Span>& columns);
    static bool endsRagged(const std::vector<Item>& items);
    static double shareBefore(const Item& item, const std::vector<Span>& columns);        // from 0 to 1 in the last one
    std::vector<double> waysInto(const Span& room, const std::vector<Item>& items) const; // of each
    static QRectF withBullets(const Item& item);
    static bool coverOthers(const std::vector<Item>& now, const std::vector<Item>& before);
    static bool leavesRoom(const std::vector<Item>& now, const std::vector<Item>& before, const Span& room);
    static bool isCentredTitle(const Item& item);
    static bool leavesMiddle(const std::vector<Item>& now, const std::vector<Item>& before);
    static bool partsMiddles(const std::vector<Item>& now, const std::vector<Item>& before);
    static bool tearsLines(const std::vector<Item>& now, const std::vector<Item>& before, Goes way);
    static bool tearsTitleOff(const std::vector<Item>& now, const std::vector<Item>& before, Goes way);

    HRESULT moveTogether(_Slide& slide, const std::vector<Item>& items, double margin) const; // S_FALSE if they stay

    std::optional<Span> m_former;
    int m_title = 0;               // its id
    QHash<int, Role> m_roles;      // by the ids of shapes
    QHash<int, QRectF> m_wordless; // places of drawings
};
