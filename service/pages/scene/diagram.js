// A diagram of the slide: its style, the number of its items, its colours and its animation.

import { call } from "../common/page.js";
import { animationTexts, animationTiles, refreshAnimations } from "./animations.js";
import { colorSwatches, colorTexts, liveColors } from "./colors.js";
import { styleChoices, styleTexts } from "./styles.js";

export const texts = {
    en: {
        ...animationTexts.en,
        ...colorTexts.en,
        ...styleTexts.en,
        title: "Edit this diagram",
        animations: "Animation",
    },
    zh: {
        ...animationTexts.zh,
        ...colorTexts.zh,
        ...styleTexts.zh,
        title: "编辑图示",
        animations: "动画",
    },
};

const countOfPage = 301;
const styleOfPage = 302;

// The application tells of a diagram as of all units: its items stand in a list below its letter.
function itemCountOf(info) {
    const diagram = Object.values(info).find(value => value?.uid && typeof value === "object");
    return diagram?.cpl?.cpls?.length ?? 0;
}

export const refresh = refreshAnimations;

export async function open(frame) {
    const info = (await call("getDiagramInfo")) ?? {};
    const choices = { info, count: itemCountOf(info), countSource: countOfPage, styleSource: styleOfPage, changed: () => open(frame) };
    frame.content.replaceChildren(
        ...(await styleChoices(frame, choices)),
        frame.section(frame.words.colors, await colorSwatches(frame, liveColors)),
        frame.section(frame.words.animations, await animationTiles(frame, "normal")));
    frame.ready();
}
