// Colour schemes for the deck, in three forms: a window, below a button of the ribbon, and beside the slide.

import { call, getOwn, log, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, element, onEscape } from "/beautifypando/common/parts.js";
import { card, commandType, form, messageLine, open, options, scopeRow, setUp, tell } from "./schemes.js";
import { texts } from "./schemetexts.js";
import { setUpTabs } from "./tabs.js";

const tab = "DESIGN_COLOR";
const list = element("main", { id: "schemes", className: "content", hidden: true });
let words = texts.en;
let lists = { recent: [], recommended: [], own: [], builtIn: [] };
let openings = 0;

// --- the lists ---

const numbers = [...Array(12).keys()];

// The user's own schemes are files here, records of the service, or both. Then the file has the last edit. A service
// that is silent has told its records before.
let records = [];
async function readOwn() {
    const [files, told] = await Promise.all([
        call("getSystemColorScheme", { colorSchemeType: "custom" }),
        getOwn("/user/my_resource/v1/color_scheme/list").catch(() => records),
    ]);
    records = told;
    const own = records.map(record => ({
        name: record.name,
        ownId: record.id,
        background: record.back_ground,
        colors: numbers.map(at => record[`color${at + 1}`]),
    }));
    for (const { name, colors } of files?.data ?? []) {
        const known = own.find(scheme => scheme.name === name);
        if (known)
            known.colors = colors;
        else
            own.push({ name, ownId: "", background: -1, colors });
    }
    return own;
}

const ownNames = () => lists.own.map(scheme => scheme.name);

async function readBuiltIn() {
    const answer = await call("getSystemColorScheme", { colorSchemeType: "local" });
    return (answer?.data ?? []).map(({ name, colors }) => ({ name, colors }));
}

async function renew() {
    const opening = ++openings;
    const colors = await open();
    const [theme, mainColor] = await Promise.all([call("getDocumentData"), call("getMainColor")]);
    const question = { colors, main_color: mainColor, preview_id: theme?.preview_id ?? 0 };
    const nothing = error => {
        log("error", error.message);
        return { records: [] };
    };
    const [recent, recommended, own, builtIn] = await Promise.all([
        getOwn("/user/lateuse/v1/smart_color").catch(nothing),
        post("/proxy/smart-color/api/search/v1/list", question, 15000).catch(nothing),
        readOwn(),
        readBuiltIn(),
    ]);
    if (opening !== openings)
        return;
    lists = { recent: recent.records, recommended: recommended.records, own, builtIn };
    showOptions();
    showLists();
}

async function change(scheme, cmdType) {
    const answer = await call("modifyOrdeleteCustomScheme", {
        cmdType,
        themeName: scheme.name,
        themeId: scheme.ownId,
        colors: scheme.colors,
        background: scheme.background,
    });
    if (answer?.is_ok && !scheme.ownId) // only a file: the service has nothing to tell of it
        renew();
}

function toolsOf(scheme) {
    return "ownId" in scheme
        ? [["✎", words.edit, () => change(scheme, "modifyCommand")], ["✕", words.remove, () => change(scheme, "deleteCommand")]]
        : [];
}

// --- what is shown ---

function showLists() {
    const sections = ["recent", "own", "recommended", "builtIn"].filter(key => lists[key].length).map(key => {
        const tiles = element("div", { className: "cards", id: key }, ...lists[key].map(scheme => card(scheme, toolsOf(scheme))));
        tiles.setAttribute("role", "listbox");
        tiles.setAttribute("aria-label", words[key]);
        return element("section", {}, element("h2", {}, words[key]), tiles);
    });
    const top = list.scrollTop;
    list.replaceChildren(...sections);
    list.scrollTop = top;
    show(sections.length ? "schemes" : "offline");
}

function showOptions() {
    document.getElementById("options").replaceWith(options());
}

function link(key, slot, args = {}) {
    return element("button", { id: key, onclick: () => call(slot, { commandType, ...args }) }, words[key]);
}

async function showGuide() {
    const answer = await call("isShowGuideWidget");
    if (!answer?.showGuide)
        return;
    const done = element("button", {}, words.understood);
    const guide = element("p", { className: "guide" }, words.tip, done);
    done.addEventListener("click", () => {
        guide.remove();
        call("notShowGuideWidget");
    });
    list.before(guide);
}

function build() {
    const handOver = { transferData: { transferData: { extra: { bussiness: tab } } } };
    const links = element("div", { className: "links" },
        element("button", { id: "save", onclick: () => call("saveCurrentColorScheme", { names: ownNames() }) }, words.save),
        element("button", {
            id: "create",
            onclick: async () => {
                const answer = await call("showCustomColorDlg", { names: ownNames() });
                call("showThemeColorsWindow");
                if (answer?.is_ok)
                    renew();
            },
        }, words.create),
        link("pick", "showSelectColorDialog", handOver), link("picture", "showPictureColorDialog", handOver));
    if (form === "dropdown")
        links.append(link("more", "showMoreThemeColor", handOver));

    const parts = [element("div", { id: "options" }), list, element("footer", {}, scopeRow(), messageLine(), links)];
    if (form === "pane")
        parts.unshift(element("nav", { id: "tabs", className: "tabs" }));
    if (form === "modal") {
        const size = element("button", { className: "sign", title: words.size }, "□");
        let isLarge = false;
        size.addEventListener("click", () => call((isLarge = !isLarge) ? "showMaximized" : "showMinimized"));
        const title = element("h1", {}, words.title);
        parts.unshift(element("header", {}, title, size,
            element("button", { className: "sign", title: words.close, onclick: () => call("closeWindow") }, "✕")));
        new ResizeObserver(() =>
            call("setDragArea", { x: 0, y: 0, width: size.offsetLeft, height: title.offsetHeight + 24 })).observe(title);
    }
    document.body.classList.add(form, "colors");
    document.body.append(...parts);
    addStates(list, renew);
}

on("modifyFinish", result => {
    if (result === "fail")
        tell(words.notKept);
    if (result !== "finished")
        renew();
    call("showThemeColorsWindow");
});

async function begin() {
    const language = (await call("getAppInfo"))?.language ?? navigator.language;
    words = texts[language.slice(0, 2)] ?? texts.en;
    setUp(words, showLists);
    build();
    await start(texts);
    if (form === "pane") {
        setUpTabs(document.getElementById("tabs"), tab);
        on("onSwitchToDialogModeClicked", () => call("showSeparateWidget", { commandType, entrance: "sidebar" }));
        on("notifyDocumentEvent", renew);
    } else {
        onEscape(() => call("closeWindow"));
    }
    on("notifyDisplay", renew);
    call("webLoadFinish");
    renew();
    showGuide();
}

begin();
