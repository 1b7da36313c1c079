// The automation face of a shape's picture. All crop values are faces of one state: the picture's source rectangle.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <QSizeF>

class Shape;

// Points. The offset leads from the centre of the frame to the centre of the whole picture.
struct CropState {
    float pictureOffsetX = 0;
    float pictureOffsetY = 0;
    float pictureWidth = 0;
    float pictureHeight = 0;
    float frameWidth = 0;
    float frameHeight = 0;
    float frameLeft = 0;
    float frameTop = 0;

    bool operator==(const CropState&) const = default;
};

// Each setter works by itself: a change of the picture leaves the frame, a change of the frame leaves the picture.
class PictureCrop
{
public:
    explicit PictureCrop(Shape* shape)
        : m_shape(shape)
    {
    }

    bool isNull() const;
    CropState state() const;
    HRESULT setState(const CropState& state);
    HRESULT setPictureOffsetX(float points);
    HRESULT setPictureOffsetY(float points);
    HRESULT setPictureWidth(float points);
    HRESULT setPictureHeight(float points);
    HRESULT setFrameWidth(float points);
    HRESULT setFrameHeight(float points);
    HRESULT setFrameLeft(float points);
    HRESULT setFrameTop(float points);

private:
    HRESULT setOne(float CropState::*member, float points);

    Shape* m_shape;
};

class PictureFormat
{
public:
    explicit PictureFormat(Shape* shape)
        : m_shape(shape)
    {
    }

    bool isNull() const; // the shape shows no picture

    // Points cut away, measured at the picture's natural size. Negative = an empty margin.
    float cropLeft() const;
    float cropTop() const;
    float cropRight() const;
    float cropBottom() const;
    HRESULT setCropLeft(float points);
    HRESULT setCropTop(float points);
    HRESULT setCropRight(float points);
    HRESULT setCropBottom(float points);

    // The same as fractions of the picture.
    drawing::RelativeRectangle sourceRectangle() const;
    HRESULT setSourceRectangle(const drawing::RelativeRectangle& fractions);
    PictureCrop crop() const { return PictureCrop(m_shape); }

    QSizeF naturalSize() const; // points: pixels × 72 / dpi
    drawing::PictureAtomPtr atom() const;
    // Another picture; frame, crop fractions, tags and id stay.
    HRESULT replace(const QString& path);
    HRESULT replace(const drawing::PictureAtomPtr& atom);
    // Puts the picture into the frame so that it covers it, cutting what stands over.
    HRESULT cropToFill();
    // The frame had this size. What it cut off by itself is cut anew; what the user had cut off stays so.
    HRESULT followFrame(const QSizeF& former);

private:
    HRESULT setCrop(double drawing::RelativeRectangle::*side, double natural, float points);

    Shape* m_shape;
};
