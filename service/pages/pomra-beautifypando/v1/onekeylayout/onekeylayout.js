// Styles for the selected text box, in a popup beside it. The one under the pointer shows on the box itself; a click
// keeps it, and the application closes the popup.

import { call, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, element, mark, onEscape, tile } from "/beautifypando/common/parts.js";

const texts = {
    en: {
        title: "Text styles",
        emptyTitle: "No styles for this text",
        emptyHint: "Select a title, a list or a text box with words of your own.",
        failedTitle: "This text could not be read",
        failedHint: "Your slide is as it was.",
        hint: "Point at a style to see it on your text.",
        notShown: "This style doesn't work here.",
        chinese: "For Chinese titles",
        smaller: "Smaller text",
        larger: "Larger text",
    },
    zh: {
        title: "文本样式",
        emptyTitle: "没有适合此文本的样式",
        emptyHint: "请选择标题、列表或包含文字的文本框。",
        failedTitle: "无法识别此文本",
        failedHint: "幻灯片保持原样。",
        hint: "将鼠标指向某个样式即可预览效果。",
        notShown: "此处无法应用该样式。",
        chinese: "适合中文标题",
        smaller: "缩小文字",
        larger: "放大文字",
    },
};

const patience = 4000; // the application waits 3 s for the service that reads the text
const pause = 150;
const previewDelay = 120; // a pointer that only passes over a tile shows nothing
const sizes = [8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 32, 36, 40, 44, 48, 54, 60, 66, 72, 80, 96];
const withTranslation = [3, 4];

const find = id => document.getElementById(id);
const list = find("styles");

let words = texts.en;
let opening = 0; // only the newest counts
let size = -1; // points
let pointed = null; // the tile whose style is shown or on its way
let latest = null; // the last one of them
let timer = 0;

function say(text = "", isProblem = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function tiles() {
    return [...list.querySelectorAll(".tile")];
}

function showSize() {
    find("size").hidden = size < 1;
    find("points").textContent = size;
    find("smaller").disabled = size <= sizes[0];
    find("larger").disabled = size >= sizes[sizes.length - 1];
}

function hover(made) {
    pointed = latest = made;
    made.classList.remove("failed");
    made.setAttribute("aria-busy", "true");
    say(words.hint);
    call("templateHover", { templateID: made.dataset.id, fontSize: size });
}

function hoverSoon(made) {
    clearTimeout(timer);
    if (made !== pointed)
        timer = setTimeout(() => hover(made), previewDelay);
}

function leave() {
    clearTimeout(timer);
    if (!pointed)
        return;
    pointed.setAttribute("aria-busy", "false");
    pointed = null;
    call("templateLeave");
}

function keep(made) {
    clearTimeout(timer);
    pointed = made;
    made.setAttribute("aria-busy", "true");
    call("templateClick", { templateID: made.dataset.id, fontSize: size });
}

function tileOf(style) {
    const made = tile({ picture: style.thumbUrl, name: style.names?.[document.documentElement.lang] ?? style.name });
    made.dataset.id = style.id;
    made.addEventListener("mouseenter", () => hoverSoon(made));
    made.addEventListener("focus", () => made.matches(":focus-visible") && hoverSoon(made));
    made.addEventListener("click", () => keep(made));
    return made;
}

function showStyles(styles, current) {
    const isChinese = style => withTranslation.includes(style.type);
    const group = (id, entries) => {
        const made = element("div", { className: "tiles", id }, ...entries.map(tileOf));
        made.setAttribute("role", "listbox");
        mark(made, [...made.children].find(child => child.dataset.id === current) ?? null);
        return made;
    };
    const parts = [group("plain", styles.filter(style => !isChinese(style)))];
    if (styles.some(isChinese))
        parts.push(element("h2", {}, words.chinese), group("translated", styles.filter(isChinese)));
    list.replaceChildren(...parts);
    tiles().forEach((made, at) => (made.id = `style${at + 1}`));
    list.scrollTop = 0;
    say(words.hint);
    show("styles");
}

// No event tells that the text has been read.
async function readText(mine) {
    for (const end = Date.now() + patience; mine === opening && Date.now() < end;) {
        const info = await call("getCurrentTemplateInfo");
        if (info?.textboxType)
            return info;
        await new Promise(resolve => setTimeout(resolve, pause));
    }
    return null;
}

async function open() {
    const mine = ++opening;
    const isCurrent = () => mine === opening;
    pointed = latest = null;
    size = -1;
    showSize();
    say();
    show("loading");
    const info = await readText(mine);
    if (!isCurrent())
        return;
    if (!info) {
        show("failed");
        return;
    }
    try {
        const styles = await post("/beautify/textbox/v1/styles", { textboxType: info.textboxType }, 15000);
        if (!isCurrent())
            return;
        size = info.fontSizeTmpl;
        showSize();
        if (styles.length)
            showStyles(styles, info.templateID);
        else
            show("empty");
    } catch (error) {
        if (isCurrent())
            show(error instanceof TypeError ? "offline" : "failed");
    }
}

function close() {
    ++opening;
    clearTimeout(timer);
    pointed = latest = null;
    list.replaceChildren();
    say();
    show("loading");
}

function changeSize(step) {
    const next = step > 0 ? sizes.find(one => one > size) : sizes.filter(one => one < size).pop();
    if (!next)
        return;
    size = next;
    showSize();
    const shown = latest ?? list.querySelector(".tile[aria-selected='true']");
    if (shown)
        hover(shown);
}

on("onHoverSuccess", ({ templateID }) => {
    const made = pointed;
    if (!made)
        return;
    made.setAttribute("aria-busy", "false");
    const isShown = templateID === made.dataset.id;
    made.classList.toggle("failed", !isShown);
    say(isShown ? words.hint : words.notShown, !isShown);
});
on("notifyDisplay", () => open());
on("notifyHide", close);

addStates(list, () => open());
start(texts).then(table => {
    words = table;
    for (const [id, step] of [["smaller", -1], ["larger", 1]]) {
        find(id).setAttribute("aria-label", words[id]);
        find(id).title = words[id];
        find(id).addEventListener("click", () => changeSize(step));
    }
    list.addEventListener("mouseleave", leave);
    list.addEventListener("focusout", event => !list.contains(event.relatedTarget) && !list.matches(":hover") && leave());
    onEscape(() => call("closeWindow"));
    call("webLoadFinish");
    call("showView");
    if (!opening)
        open();
});
