// Gives a slide twelve new theme colours. Each colour of its shapes keeps the part that it played when it was first
// seen, so schemes can be tried one after the other; what would not stand out from its ground takes another shade.
#pragma once

#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/theme/colour/changer/color_records.h"
#include "zenpando/theme/colour/changer/colornode.h"
#include "zenpando/theme/colour/changer/kbeautifycolorshapes.h"
#include "zenpando/theme/colour/master_colors.h"

#include <QHash>
#include <QSet>

class KSlideThemeColorChanger
{
public:
    enum Flag : int {
        RecolourShapes = 1,
        RecolourTexts = 2,
        CorrectShapes = 4, // their contrast
        CorrectTexts = 8,
        ChangeMaster = 16,   // the colours become its scheme first
        RecolourTitles = 32, // with either, titles on neutral grounds get accent 1
        CorrectTitles = 64,
    };

    void setRecognitionContext(const SlideRecContext& context) { m_recognitionContext = context; } // tells the titles

    // The user's slide with the same shapes, where the master of the one that changes has changed since.
    void setFormerSlide(_Slide& slide);

    // One undo step. Without colours, or when only corrections are asked for, the slide's present colours count.
    // E_FAIL, and nothing changes, for other than twelve valid colours and for a mode that is no BackgroundMode.
    HRESULT applyThemeColors(_Slide* slide, const QVector<QColor>& colors, int flags, int mode);
    HRESULT applyThemeColorsToSlide(_Slide* slide, const ShapeRange& shapes, const QVector<QColor>& colors, int flags,
                                    int mode);

    static HRESULT getBackgroundStyleIndex(_Master* master, int* mode); // E_FAIL for none of the standard backgrounds

private:
    using Color = drawing::Color;
    using ColorNode = theme_color::ColorNode;
    using ColorRecord = theme_color::ColorRecord;
    using Element = theme_color::Element;
    using ElementLook = theme_color::ElementLook;
    enum class BackgroundClass { Neutral, Strong, Accent };

    HRESULT changeSlide(_Slide& slide, const ShapeRange& shapes, const QVector<QColor>& colors);
    void shapePass(const ShapeRange& shapes);
    void textPass(const ShapeRange& shapes);
    void processElements(const ElementLook& look);
    bool has(int flags) const { return (m_flags & flags) != 0; }
    bool recolours(const ElementLook& look) const;
    bool getsTitleAccent(Shape& shape) const;
    QString unitTypeOf(Shape& shape) const;

    // --- the recorded colours in the new scheme ---
    std::optional<ColorNode> targetNode(int index, float brightness) const;
    void applyColorNode(Color& color, const ColorNode& node) const;
    void setSchemeColor(const ElementLook& look, Color& color, const ColorRecord& record) const;
    drawing::Fill recordedFill(const ElementLook& look, Element element);
    void followGround(const ElementLook& look, Color& color);
    void restoreGradient(const ElementLook& look, Element element, drawing::Fill& fill) const;
    void applyEffectSchemeColors(const ElementLook& look) const;

    // --- contrast. Here nodes are the colours that are seen, whichever index leads to them on this slide. ---
    int acrossMapping(int index) const;
    std::optional<ColorNode> shownNode(int index, float brightness) const;
    ColorNode textNodeOn(const QColor& background) const;
    void showNode(Color& color, const ColorNode& node) const;
    QColor shown(const Color& color) const;
    bool canAdjustContrast(const ElementLook& look, Element element) const;
    void ensureContrast(const ElementLook& look, Element element, Color& color, const ColorRecord& record);
    void fixShapeColor(Shape& shape, Color& color, const ColorRecord& record, const QColor& background) const;
    void fixPickedTextColor(Color& color, const QColor& background) const;
    void fixTextColor(Color& color, const QColor& background) const;
    void shareFills();
    void applyTitleAccent(Shape& shape);
    BackgroundClass classifyBackground(const QColor& background) const;

    int m_mode = BackgroundLight2;
    int m_flags = 0;
    QVector<QColor> m_currentColors;
    QVector<QColor> m_targetColors;
    bool m_sameScheme = false; // so colours can stay those of the theme
    bool m_hasDarkMapping = false;
    bool m_wasDark = false;  // when the colours that are recorded now were chosen
    QSet<int> m_unseenFills; // of shapes, by their ids: they had the colour of their ground, and keep to it
    bool m_knowsFormerSlide = false;
    QHash<int, QRgb> m_formerFills; // plain ones, by the shapes' ids
    QSet<QRgb> m_goodFills;         // the former fills of shapes that needed no correction
    struct Correction {
        Shape* shape;
        Color uncorrected;
    };
    std::vector<Correction> m_corrections; // of fills
    drawing::SchemeColorInterpreter m_interpreter;
    std::optional<KBeautifyColorShapes> m_colorShapes;
    std::optional<SlideRecContext> m_recognitionContext;
};
