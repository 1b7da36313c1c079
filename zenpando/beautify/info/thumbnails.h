// Small pictures of slides and layouts. Entries of the lists are those of IKSlideLayoutHelp; without a presentation
// the lists are empty.
#pragma once

#include <QImage>
#include <QVariantList>

class SlideBase;
class _Presentation;
class _Slide;

QImage renderSlideThumbnail(_Slide* slide, const QSize& pixels); // null without a slide

// Of the page's master, "count" layouts from "start" on. With fitsToSlide the size takes the slides' proportions.
QVariantList masterLayoutThumbnails(_Presentation* presentation, const SlideBase* page, const QSize& pixels, int start,
                                    int count, bool fitsToSlide);

// One page of the presets in the folder that have the shape of the presentation's slides.
QVariantList localTemplateThumbnails(_Presentation* presentation, const QSize& pixels, const QString& folder, int page,
                                     int pageSize);
