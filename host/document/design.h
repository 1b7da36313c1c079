// A design is a master with its layouts and its theme.
#pragma once

#include "host/document/pagelist.h"
#include "host/document/slidebase.h"

class Design;
class _Slide;

// Codes of layouts, as the object model numbers them.
enum LayoutCode : int {
    LayoutUnset = -2,
    LayoutTitle = 1,
    LayoutTitleOnly = 11,
    LayoutBlank = 12,
    LayoutLargeObject = 15,
    LayoutObject = 16,
    LayoutVerticalText = 25,
    LayoutVerticalTitle = 27,
    LayoutTwoObjects = 29,
    LayoutCustom = 32,
    LayoutSectionHeader = 33,
    LayoutComparison = 34,
    LayoutPictureCaption = 36
};

class CustomLayout : public SlideBase
{
public:
    CustomLayout(_Presentation& presentation, package::Part& part);

    PageKind kind() const override { return PageKind::Layout; }
    int id() const override;
    int index() const; // from 1 among its master's
    int code() const;
    SlideBase* parentPage() const override;
    bool isUsed() const;
    HRESULT remove();                                    // E_FAIL while a slide uses it
    CustomLayout* copyTo(_Master& master, int position); // from 0, -1 = end; stands at position + 1

private:
    mutable _Master* m_master = nullptr;
    mutable quint64 m_masterRevision = 0;
};

class _Master : public SlideBase
{
public:
    _Master(_Presentation& presentation, package::Part& part);
    ~_Master() override;

    PageKind kind() const override { return PageKind::Master; }
    int id() const override;
    QString name() const override;
    SlideBase* parentPage() const override { return nullptr; }
    Design* design() const { return m_design.get(); }
    bool isUsed() const; // by a slide

    const std::vector<CustomLayout*>& layouts() const;
    int layoutCount() const;
    CustomLayout* layout(int number) const; // from 1
    CustomLayout* layoutByName(const QString& name) const;
    CustomLayout* layoutByCode(int code) const;
    bool holdsLayoutOf(const _Slide& slide) const; // likeness: same name and the same set of placeholder kinds

    const drawing::ThemeFontScheme& fontScheme() const;
    HRESULT setFontScheme(const drawing::ThemeFontScheme& scheme);
    Design* copyTo(_Presentation& target); // stands at position 2
    package::Part* themePart() const;

private:
    std::unique_ptr<Design> m_design;
    mutable PageList<CustomLayout> m_layouts;
};

class Design
{
public:
    explicit Design(_Master& master)
        : m_master(master)
    {
    }

    _Master& master() const { return m_master; }
    bool isFree() const { return m_master.isFree(); }
    int index() const; // from 1
    QString name() const;
    HRESULT setName(const QString& name);
    int preserved() const;
    HRESULT setPreserved(bool preserved);
    HRESULT remove();    // E_FAIL for a used one and for the last
    Design* duplicate(); // stands right after this one
    // What happens to a design that may just have lost its last slide. Stands inside the caller's edit.
    void vanishWhenUnused();

private:
    friend class Designs;
    void removeParts();

    _Master& m_master;
};

class Designs
{
public:
    explicit Designs(_Presentation& presentation);

    int count() const;
    Design* item(int number) const; // from 1
    const std::vector<_Master*>& masters() const;
    Design* add(const QString& name, int position = -1);
    // The file's first design; -1 = end, 1 = first.
    HRESULT load(const QString& path, const QString& password, int position, Design** out);
    // The slides of all designs take the file's first one; unpreserved old ones vanish.
    HRESULT applyTemplate(const QString& path, Design** out = nullptr);
    // A deep copy of a master of any presentation, as large as it is there. Null on failure.
    Design* insertCopy(_Master& source, int position = -1);
    unsigned freeId() const; // for masters and layouts, as the file counts

private:
    void enter(package::Part& master, int position);

    _Presentation& m_presentation;
    mutable PageList<_Master> m_masters;
};
