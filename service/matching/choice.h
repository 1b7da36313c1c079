// Which designs a slide is offered, and in which order.
#pragma once

#include "service/matching/plan.h"
#include "service/store/designs.h"

namespace Feature
{
inline const QString wholeSlide = "smartlayout";
inline const QString table = "beautitable";
inline const QString diagram = "texttodiagram";
inline const QString cutout = "creativecutout";
inline const QString collage = "collage";
inline const QString carousel = "carousel";
inline const QString crop = "creativecrop";
inline const QString film = "beautivideo";
} // namespace Feature

QString featureOf(const Design& design);
bool isForOwnLook(const Design& design);   // it brings no master, ground or head
QString lookOf(const Design& design);      // "own" for those
bool standsOnPanels(const Design& design); // what it arranges

struct Wish {
    QString feature = Feature::wholeSlide;
    QStringList neighbours; // the templates of the slides around it
    bool wantsOwnLook = true;
    bool denyCrop = false;
    QString look; // only this one; empty for all. A deck that changes as a whole takes it whatever colours a slide has
    bool keepsArrangement = false; // of text slides: a list stays a list, and all else goes as one figure
};

// The best first, but looks and arrangements take turns. The neighbours' look leads; then the deck's own and new ones.
QVector<const Design*> chooseDesigns(const Designs& designs, const SlideContent& content, const Reading& reading,
                                     const Wish& wish);

Stage stageOf(const Theme& theme); // its fonts
