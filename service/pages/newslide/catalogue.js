// The online slides, as sets of one look each, and what pages for new slides do with them.

import { lookName } from "../common/names.js";
import { post } from "../common/page.js";
import { fillRow, tile } from "../common/parts.js";

export const kinds = ["title", "contents", "sectionTitle", "text", "endPage"];

export const kindTexts = {
    en: {
        title: "Covers",
        contents: "Contents",
        sectionTitle: "Sections",
        text: "Text",
        endPage: "Endings",
        points: "Points",
        anyCount: "Prose",
        emptyTitle: "There are no slides for this format yet",
        emptyHint: "The layouts of your deck are always there.",
    },
    zh: {
        title: "封面",
        contents: "目录",
        sectionTitle: "章节",
        text: "正文",
        endPage: "结尾",
        points: "要点数",
        anyCount: "段落",
        emptyTitle: "暂无适合此版式的幻灯片",
        emptyHint: "您随时可以使用本文稿自己的版式。",
    },
};

// Sets as bright as the deck come first, when that is known.
export async function fetchSets(screenType, dark) {
    const { slides } = await post("/proxy/orvik/api/easy/pandov3/feature/stylembs", { screenType, ...(dark === undefined ? {} : { dark }) });
    return slides;
}

// What the application wants to be told of a slide.
export function templateInfo(set, slide) {
    const { cat, tdx, tid, mid } = set;
    const { sid, stp, sdx, file_type: fileType } = slide;
    return { cat, tdx: String(tdx), tid: String(tid), mid: String(mid), id: String(sid), sid: String(sid), stp, sdx, file_type: fileType };
}

export const screenTypeOf = ({ width, height } = { width: 16, height: 9 }) => (width < height ? 3 : width < 1.5 * height ? 1 : 2);
export const shapeOf = screenType => (screenType === 1 ? "75%" : screenType === 3 ? "178%" : "56.25%");

function countsOf(sets, kind) {
    const all = sets.flatMap(set => set.sids.filter(slide => slide.stp === kind).map(slide => slide.items));
    return [...new Set(all)].sort((a, b) => a - b);
}

// How many points the slides of a kind have, unless the user wants others and there are such.
export function usualCount(sets, kind, wanted) {
    const counts = countsOf(sets, kind);
    return [wanted, 3].find(count => counts.includes(count)) ?? counts[0];
}

// Rows of choices for the kind and the number of points, and the tiles that fit. `show(kind, items)` is called at each
// change; `counts` is hidden where the kind has none.
export function fillFilters(words, kindRow, countRow, sets, state, show) {
    const choose = (kind, items) => {
        Object.assign(state, { kind, items });
        const counts = countsOf(sets, kind);
        const usual = usualCount(sets, kind, items);
        state.items = usual;
        countRow.dataset.label = counts.length > 1 ? words.points : "";
        fillRow(countRow, counts.length > 1 ? counts.map(value => ({ value, text: value > 1 ? value : words.anyCount })) : [],
            usual, value => show(kind, (state.items = value)));
        show(kind, usual);
    };
    fillRow(kindRow, kinds.map(value => ({ value, text: words[value] })), state.kind, kind => choose(kind, state.items));
    choose(state.kind, state.items);
}

// One slide of each set in turn, so that the first screen shows what there is.
export function slidesOf(sets, kind, items) {
    const fitting = sets.map(set => set.sids.filter(slide => slide.stp === kind && slide.items === items).map(slide => ({ set, slide })));
    const most = Math.max(0, ...fitting.map(list => list.length));
    return Array.from({ length: most }, (_, i) => fitting.flatMap(list => list.slice(i, i + 1))).flat();
}

// Pictures are fetched when they come into sight.
const sight = new IntersectionObserver(entries => {
    for (const { target, isIntersecting } of entries)
        if (isIntersecting) {
            sight.unobserve(target);
            const picture = target.querySelector("img");
            picture.src = target.dataset.picture;
        }
}, { rootMargin: "160px" });

export function slideTile(set, slide) {
    const made = tile({ name: lookName(set.name) });
    made.dataset.picture = slide.thumbUrl;
    made.setAttribute("aria-label", lookName(set.name));
    sight.observe(made);
    return made;
}
