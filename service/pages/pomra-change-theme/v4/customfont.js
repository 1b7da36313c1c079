// Four fonts of the user's choice, for all slides or for the page that has opened this one.

import { call, on, start } from "/beautifypando/common/page.js";
import { element, onEscape, showProgress } from "/beautifypando/common/parts.js";
import { texts } from "./fonttexts.js";

const installed = 2;
const scripts = ["asian", "asian", "latin", "latin"]; // by "use_type" from 1
const picture = element("img", { id: "card", alt: "" });
const progress = element("div", { className: "progress", hidden: true });
const choosers = scripts.map((_, at) => element("select", { id: `font${at + 1}` }));

let words = texts.en;
let parameters = {};
let present = []; // the deck's fonts

const fonts = () => choosers.map((chooser, at) => ({
    id: 0, name: chooser.value, file_url: "", font_type: installed, use_type: at + 1,
}));

async function showCard() {
    const answer = await call("getCustomFontCardImg", { title: words.sample, font: { fonts: fonts() } });
    if (answer?.data)
        picture.src = `data:image/png;base64,${answer.data}`;
}

function fill(lists) {
    choosers.forEach((chooser, at) => {
        const { recent, local } = lists[scripts[at]];
        const groups = [[words.recent, recent], [words.installed, local]].filter(([, entries]) => entries.length)
            .map(([label, entries]) => element("optgroup", { label }, ...entries.map(font => element("option", {}, font.fontName))));
        chooser.replaceChildren(...groups);
        if (present[at] && !local.some(font => font.fontName === present[at]))
            chooser.prepend(element("option", {}, present[at]));
        chooser.value = present[at] || chooser.options[0]?.value;
    });
    choosers[2].focus();
    showCard();
}

function tell(text) {
    document.getElementById("message").textContent = text;
}

async function use() {
    const font = { font_group_id: 0, fonts: fonts() };
    if (parameters.callback) {
        await call("callbackToHost", { callback: parameters.callback, param: JSON.stringify(font) });
        call("closeWindow");
        return;
    }
    tell("");
    showProgress(progress, undefined);
    const answer = await call("apply", { from: "custom", font });
    if (answer?.is_ok)
        return;
    showProgress(progress, null);
    tell(words.notApplied);
}

async function begin() {
    const language = (await call("getAppInfo"))?.language ?? navigator.language;
    words = texts[language.slice(0, 2)] ?? texts.en;
    const title = element("h1", {}, words.customTitle);
    const button = element("button", { id: "use", className: "primary", onclick: use }, words.use);
    const message = element("p", { id: "message", className: "problem" });
    message.setAttribute("role", "status");
    document.body.classList.add("modal", "customfont");
    document.body.append(
        element("header", {}, title, element("button", { className: "sign", title: words.close, onclick: () => call("closeWindow") }, "✕")),
        element("main", {}, picture, ...choosers.map((chooser, at) => element("label", {}, words.roles[at], chooser))),
        progress, element("footer", {}, message, button));
    choosers.forEach(chooser => chooser.addEventListener("change", showCard));
    new ResizeObserver(() => call("setDragArea", { x: 0, y: 0, width: title.offsetWidth, height: 48 })).observe(title);

    await start(texts);
    onEscape(() => call("closeWindow"));
    on("onCustomFontDialogTransferInfo", answer => {
        parameters = answer;
        button.textContent = parameters.callback ? words.done : words.use;
    });
    on("onFetchFontListFinished", fill);
    on("onDownloadError", () => {
        showProgress(progress, null);
        tell(words.notFetched);
    });
    const theme = JSON.parse((await call("getPresThemeInfo")) ?? "{}").fontInfos;
    present = [theme?.major?.east_asian, theme?.minor?.east_asian, theme?.major?.latin, theme?.minor?.latin];
    call("webLoadFinish");
    call("getFontList");
}

begin();
