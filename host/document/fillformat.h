// The automation faces of fill and line, where their numbers differ from those of the drawing side.
// Thin values over one shape; each call reads or writes the shape itself.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"
#include "host/drawing/outline.h"

class Shape;

enum class FillFormatType : int {
    Mixed = -2,
    None = 0,
    Solid = 1,
    Pattern = 2,
    Gradient = 3,
    Texture = 4, // tiled
    Background = 5,
    Picture = 6 // stretched
};

FillFormatType automationTypeOf(const drawing::Fill& fill);

// 1 RGB, 2 scheme.
int automationTypeOf(const drawing::Color& color);

class FillFormat
{
public:
    explicit FillFormat(Shape* shape)
        : m_shape(shape)
    {
    }

    bool isNull() const;
    FillFormatType type() const;
    enum TextureType : int { NoTexture = -2, PresetTexture = 1, UserTexture = 2 };
    int textureType() const;
    int visible() const;
    HRESULT setVisible(bool visible);

    drawing::Color foreColor() const;
    HRESULT setForeColor(const drawing::Color& color); // a fill without colour becomes a solid one
    drawing::Color backColor() const;
    HRESULT setBackColor(const drawing::Color& color);
    int foreRgb() const; // 0x00BBGGRR as seen on the page
    HRESULT setForeRgb(int value);
    float transparency() const;
    HRESULT setTransparency(float transparency);

    // Gradients. Stops count from 1; at least two remain.
    int stopCount() const;
    drawing::GradientStop stop(int number) const;
    HRESULT insertStop(const drawing::Color& color, float position, float transparency = 0, float brightness = 0,
                       int number = -1);
    HRESULT removeStop(int number);
    HRESULT setGradientAngle(float degrees);

    HRESULT setPicture(const drawing::PictureAtomPtr& atom);
    // How far the picture stays inside the shape, in whole percent of the shape's size; negative = it reaches beyond.
    // Another face of the crop; see PictureFormat.
    QVector<int> stretchInsets() const; // left, top, right, bottom
    HRESULT setStretchInsets(int left, int top, int right, int bottom);

    // The drawing side's door: its kinds and its value.
    HRESULT setExtendedType(int drawingKind);
    drawing::Fill value() const;
    HRESULT setValue(const drawing::Fill& fill);

private:
    Shape* m_shape;
};

class LineFormat
{
public:
    explicit LineFormat(Shape* shape)
        : m_shape(shape)
    {
    }

    bool isNull() const;
    int visible() const;
    HRESULT setVisible(bool visible);
    float weight() const; // points
    HRESULT setWeight(float points);
    int dashStyle() const;
    HRESULT setDashStyle(int style);
    drawing::Color foreColor() const;
    HRESULT setForeColor(const drawing::Color& color);
    int foreRgb() const;
    HRESULT setForeRgb(int value);
    float transparency() const;
    HRESULT setTransparency(float transparency);
    drawing::Outline value() const;
    HRESULT setValue(const drawing::Outline& outline);

private:
    Shape* m_shape;
};
