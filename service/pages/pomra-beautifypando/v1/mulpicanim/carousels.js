// The templates for carousels, as tiles that move. Kinds without room on the slide say so.

import { call, post } from "/beautifypando/common/page.js";
import { element } from "/beautifypando/common/parts.js";

export const carouselTexts = {
    en: {
        stack: "One in place of the other",
        horizontal: "Side by side",
        vertical: "Below each other",
        noRow: "No room: other things stand beside your pictures.",
        noColumn: "No room: other things stand above or below your pictures.",
        making: "Making the carousel…",
        notFetched: "The carousel could not be fetched. Click it to try again.",
        notMade: "This carousel didn't work here. Your slide is as it was.",
    },
    zh: {
        stack: "原位轮播",
        horizontal: "横向排列",
        vertical: "纵向排列",
        noRow: "空间不足：图片旁边有其他内容。",
        noColumn: "空间不足：图片上方或下方有其他内容。",
        making: "正在制作轮播…",
        notFetched: "无法获取该轮播，请单击重试。",
        notMade: "无法在此制作该轮播，幻灯片保持原样。",
    },
};

const allKinds = 3;
const kinds = [
    { type: "stack", needs: 0 },
    { type: "horizontal", needs: 1, reason: "noRow" },
    { type: "vertical", needs: 2, reason: "noColumn" },
];

// What the application wants to know of a template.
export const fileOf = ({ mb_url, file_size, md_5, file_key }) => [{ mb_url, file_size, md_5, file_key }];
export const argumentsFor = record => ({
    templateType: record.type,
    templateInfo: { cat: record.cat, tdx: record.tdx, sid: record.sid },
});

function tileOf(record, name) {
    const stage = element("div", { className: "picture shots" }, ...[0, 1, 2].map(i => {
        const shot = element("i");
        shot.style.setProperty("--i", i);
        return shot;
    }));
    const made = element("button", { className: "tile carousel", title: name }, stage, element("div", { className: "name" }, name));
    made.dataset.motion = record.motion;
    made.setAttribute("role", "option");
    made.setAttribute("aria-selected", "false");
    return made;
}

// A part of the page for each kind. `use(tile, record)` may give the tile what it does.
export async function carouselSections(frame, use) {
    const records = await post("/beautify/scene/v1/carousels", { listType: allKinds }, 15000);
    const language = document.documentElement.lang === "zh" ? "zh" : "en";
    const sections = kinds.map(({ type, reason }) => {
        const list = element("div", { className: "tiles" }, ...records.filter(record => record.type === type).map(record => {
            const tile = tileOf(record, record.names[language]);
            use(tile, record);
            return tile;
        }));
        list.setAttribute("role", "listbox");
        list.setAttribute("aria-label", frame.words[type]);
        const section = frame.section(frame.words[type], ...(reason ? [element("p", {}, frame.words[reason])] : []), list);
        section.dataset.type = type;
        return section;
    });
    await showRoom(sections);
    return sections;
}

// Bars the kinds without room on the slide as it is now. The tile below the pointer stays: barred, it wouldn't hear that
// the pointer leaves, and the carousel that it tries out would stay on the slide.
export async function showRoom(sections) {
    const { listType } = await call("getFlashAnimationType");
    sections.forEach((section, kind) => {
        const hasRoom = (listType & kinds[kind].needs) === kinds[kind].needs;
        for (const reason of section.querySelectorAll("p"))
            reason.hidden = hasRoom;
        for (const tile of section.querySelectorAll(".tile"))
            tile.disabled = !hasRoom && !tile.matches(":hover");
    });
}
