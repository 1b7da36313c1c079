// What diagrams say about their points, as tabs. Pages put these texts among their own.

import { fillRow } from "../common/parts.js";

export const structureTexts = {
    en: {
        parallel: "Side by side",
        steps: "Steps",
        cycle: "Cycle",
        pyramid: "Levels",
        contrast: "Contrast",
        centre: "Centre",
        pictures: "Pictures",
    },
    zh: {
        parallel: "并列",
        steps: "流程",
        cycle: "循环",
        pyramid: "层级",
        contrast: "对比",
        centre: "总分",
        pictures: "图片",
    },
};

// A tab for each structure that is there, in the order of the designs. One alone needs no tab.
export function fillStructures(row, designs, words, choose) {
    const structures = [...new Set(designs.map(design => design.structure))];
    fillRow(row, structures.map(value => ({ value, text: words[value] ?? value })), structures[0], choose);
    row.hidden = structures.length < 2;
    return structures[0];
}
