// Pairs of fonts for the deck, below a button of the ribbon and beside the slide. A click shows a pair on the slide; the
// application then offers to apply it.

import { call, getOwn, log, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, element, fillRow, onEscape, showProgress } from "/beautifypando/common/parts.js";
import { texts } from "./fonttexts.js";
import { setUpTabs } from "./tabs.js";

const tab = "FONT";
const form = location.hash.startsWith("#/pane") ? "pane" : "dropdown";
const commandType = form === "pane" ? "changeFont" : undefined;
const fetched = 1; // kinds of fonts
const installed = 2;
const ownKeys = ["c_title", "c_body", "e_title", "e_body"]; // by "use_type" from 1

const list = element("main", { id: "pairs", className: "content", hidden: true });
let words = texts.en;
let lists = { own: [], recommended: [] };
let scope = "all";
let replaceAllText = true;
let isNormalView = true;
let problem = "";
let openings = 0;

const faceOf = (pair, use) => pair.fonts.find(font => font.use_type === use)?.name ?? "";
const cardOf = id => list.querySelector(`.card[data-id="${id}"]`);

// --- the lists ---

function ownPair(group) {
    return {
        id: 0,
        ownId: group.id,
        name: group.group_name,
        fonts: ownKeys.map((key, at) => ({ id: 0, name: group[`${key}_font_name`], file_url: "", font_type: installed, use_type: at + 1 })),
    };
}

// There is a file only while the service lacks what it holds: a new pair, or the last edit of one. A service that is
// silent has told its records before.
let records = [];
async function readOwn() {
    const [files, told] = await Promise.all([
        call("getSystemfontScheme"),
        getOwn("/user/font_group/v1/list").catch(() => records),
    ]);
    records = told;
    const own = records.map(ownPair);
    for (const file of (files?.fontDatas ?? []).map(ownPair)) {
        const known = own.find(pair => pair.name === file.name);
        if (known)
            known.fonts = file.fonts;
        else
            own.push(file);
    }
    return own;
}

async function renew() {
    const opening = ++openings;
    const [theme, switches, own] = await Promise.all([call("getPresThemeInfo"), call("getFontSwitchData"), readOwn()]);
    const answer = await post("/proxy/smart-font/api/search/v1/list", { fontInfos: JSON.parse(theme ?? "{}").fontInfos ?? {} }, 15000)
        .catch(error => log("error", error.message));
    if (opening !== openings)
        return;
    lists = { own, recommended: answer?.records ?? [] };
    showSwitch(switches?.replaceAllText ?? true);
    showPairs();
}

// --- the slides ---

function tell(text) {
    problem = text;
    const message = document.getElementById("message");
    message.textContent = isNormalView ? problem : words.wrongView;
    message.classList.toggle("problem", isNormalView && Boolean(problem));
}

const argumentsFor = (pair, fonts) => ({
    method: "ChangeFont",
    font: { font_group_id: pair.id, fonts },
    applySelectSlide: scope === "selected",
    commandType,
    callback: "onFontPreview",
});

window.onFontPreview = () => {};

async function preview(pair) {
    tell("");
    const answer = await call("preview", argumentsFor(pair, pair.fonts));
    if (answer?.is_ok === false)
        tell(words.notApplied);
}

// The application fetches the fonts, but not their addresses.
async function apply(pair) {
    tell("");
    let fonts = pair.fonts;
    try {
        if (fonts.some(font => font.font_type === fetched)) {
            const { lists: [group] } = await post("/download/v2/adapter/font_scheme/0", { ids: [{ id: pair.id }] }, 15000);
            fonts = group.rely_file_list.map(file => ({
                id: file.mb_id, name: file.resource_name, file_url: file.storage_url, md5: file.md5, ...file.extra,
            }));
        }
    } catch (error) {
        log("error", error.message);
        tell(words.notFetched);
        return;
    }
    const answer = await call("apply", { ...argumentsFor(pair, fonts), replaceAllText: true });
    if (!answer?.is_ok)
        tell(words.notApplied);
}

function showWork(id, percent) {
    const card = cardOf(id);
    if (!card)
        return;
    card.classList.toggle("working", percent !== null);
    showProgress(card.querySelector(".progress"), percent);
}

on("onDownloadProgress", ({ id, percent }) => showWork(id, percent));
on("onDownloadSuccess", ({ id }) => showWork(id, null));
on("onDownloadError", ({ id }) => {
    showWork(id, null);
    tell(words.notFetched);
});

// --- what is shown ---

const nameOf = pair => pair.name ?? pair.names?.[document.documentElement.lang] ?? pair.names?.en;

function sampleOf(pair) {
    if (pair.thumb_medium_url && pair.fonts.some(font => font.font_type === fetched)) {
        const drawn = element("span", { className: "sample drawn" });
        drawn.style.setProperty("--card-picture", `url(${pair.thumb_medium_url})`);
        return drawn;
    }
    const heading = element("b", {}, words.heading);
    const body = element("span", {}, words.body);
    heading.style.fontFamily = `"${faceOf(pair, 3)}", "${faceOf(pair, 1)}"`;
    body.style.fontFamily = `"${faceOf(pair, 4)}", "${faceOf(pair, 2)}"`;
    return element("span", { className: "sample" }, heading, body);
}

async function change(pair, cmdType) {
    const answer = await call("modifyOrdeleteCustomScheme",
        { cmdType, isFontScheme: true, themeName: pair.name, themeId: pair.ownId, fonts: pair.fonts });
    if (answer?.is_ok && !pair.ownId) // only a file: the service has nothing to tell of it
        renew();
}

function card(pair) {
    const title = `${nameOf(pair)}: ${faceOf(pair, 3)}, ${faceOf(pair, 4)}`;
    const button = element("button", { className: "tile pair", title, disabled: !isNormalView }, sampleOf(pair),
        element("span", { className: "name" }, title));
    button.setAttribute("role", "option");
    button.addEventListener("click", () => preview(pair));
    const use = element("button", { className: "use primary", disabled: !isNormalView, onclick: () => apply(pair) }, words.apply);
    const made = element("div", { className: "card" }, button, use, element("div", { className: "progress", hidden: true }));
    made.dataset.id = pair.id;
    if ("ownId" in pair)
        for (const [sign, text, command] of [["✎", words.edit, "modifyCommand"], ["✕", words.remove, "deleteCommand"]])
            made.append(element("button", { className: "tool", title: text, onclick: () => change(pair, command) }, sign));
    return made;
}

function showPairs() {
    const sections = ["own", "recommended"].filter(key => lists[key].length).map(key => {
        const cards = element("div", { className: "cards", id: key }, ...lists[key].map(card));
        cards.setAttribute("role", "listbox");
        return element("section", {}, element("h2", {}, words[key]), cards);
    });
    list.replaceChildren(...sections);
    show(sections.length ? "pairs" : "offline");
}

function showSwitch(replaces) {
    replaceAllText = replaces;
    document.getElementById("replaceAllText").checked = replaces;
}

function build() {
    const box = element("input", { type: "checkbox", id: "replaceAllText", checked: replaceAllText });
    box.addEventListener("change", () => {
        replaceAllText = box.checked;
        call("setFontSwitchData", { replaceAllText });
    });
    const scopes = element("div", { id: "scope", className: "choices" });
    fillRow(scopes, ["all", "selected"].map(value => ({ value, text: words[value] })), scope, value => (scope = value));
    const message = element("p", { id: "message" });
    message.setAttribute("role", "status");
    const url = `${location.origin}/pomra-change-theme/v4/index.html${location.search}#/customfont`;
    const links = element("div", { className: "links" },
        element("button", { id: "create", onclick: () => call("showCustomFontDlg", { names: lists.own.map(nameOf) }) }, words.create),
        element("button", { id: "choose", onclick: () => call("showCustomFontDialog", { url, height: 560 }) }, words.choose));
    const parts = [element("div", { id: "options" }, element("label", { className: "switch" }, box, words.replaceAll)), list,
        element("footer", {}, scopes, message, links)];
    if (form === "pane")
        parts.unshift(element("nav", { id: "tabs", className: "tabs" }));
    document.body.classList.add(form, "fonts");
    document.body.append(...parts);
    addStates(list, renew);
}

on("refreshCustomFonts", renew);
on("notifySwitchData", answer => showSwitch(answer.replaceAllText));
on("isNormalSlideView", answer => {
    isNormalView = answer.isNormalView;
    tell(problem);
    showPairs();
});

async function begin() {
    const language = (await call("getAppInfo"))?.language ?? navigator.language;
    words = texts[language.slice(0, 2)] ?? texts.en;
    build();
    await start(texts);
    if (form === "pane") {
        setUpTabs(document.getElementById("tabs"), tab);
        on("notifyDocumentEvent", renew);
    } else {
        onEscape(() => call("closeWindow"));
    }
    on("notifyDisplay", renew);
    call("webLoadFinish");
    renew();
}

begin();
