// Covers, sections and ends: one animation for the whole slide.

import { call } from "../common/page.js";
import { animationTexts, animationTiles, refreshAnimations } from "./animations.js";

export const texts = {
    en: {
        ...animationTexts.en,
        title: "Bring this slide to life",
        animations: "Animations",
        replaces: "It takes the place of all animations that the slide has.",
        offlineTitle: "The animations can't be reached",
    },
    zh: {
        ...animationTexts.zh,
        title: "让此页动起来",
        animations: "动画",
        replaces: "将替换此幻灯片上的所有动画。",
        offlineTitle: "无法获取动画",
    },
};

export const refresh = refreshAnimations;

export async function open(frame, key) {
    const filter = key === "endPage" ? ((await call("getExtFilter"))?.extFilter ?? {}) : {};
    const tiles = await animationTiles(frame, key, filter);
    const part = frame.section(frame.words.animations, tiles);
    part.insertBefore(Object.assign(document.createElement("p"), { textContent: frame.words.replaces }), tiles);
    frame.content.replaceChildren(part);
    frame.ready();
}
