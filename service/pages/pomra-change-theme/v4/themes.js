// Themes to choose from, in three forms: "#/modal" a window, "#/dropdown/…" below the ribbon's strip, "#/pane" beside
// the slide. The application fetches the chosen theme and applies it; it closes the page once the file has come.

import { lookName } from "/beautifypando/common/names.js";
import { call, log, on, post, show, showPicture, start } from "/beautifypando/common/page.js";
import { addStates, element, fillRow, onEscape, showProgress, tile } from "/beautifypando/common/parts.js";
import { setUpTabs, tabs } from "./tabs.js";
import { texts } from "./texts.js";

const form = ["pane", "dropdown"].find(name => location.hash.startsWith(`#/${name}`)) ?? "modal";
const patience = 15000; // ms
const themesTab = { value: "THEME_MB", ...tabs.THEME_MB };
const swatches = {
    red: "#d9453b", orange: "#ee8a34", yellow: "#f2c744", green: "#3f9a62", blue: "#2f73c9",
    purple: "#8058c7", grey: "#8b929b", black: "#1c1e22", white: "#ffffff",
};

const find = id => document.getElementById(id);
const list = find("themes");

let words = texts.en;
let themes = [];
let askedWith = null; // what the service was told for this list
let filters = { style: "", color: "", brightness: "" };
let entrance = "";
let deck = { themeId: 0, slides: 0, selected: 0, isReadOnly: false };
let selectedOnly = false;
let isNormalView = true;
let working = null; // the theme on its way
let isSent = false; // to the application, which tells how it ends
let failed = null;
let problem = "";
let renewals = 0;
let handedScope = null; // what the user had chosen in the form before this one

const nameOf = theme => lookName(theme.name);

// --- what is shown ---

function showState() {
    const obstacle = !isNormalView ? words.wrongView : deck.slides === null ? words.noDocument
        : deck.isReadOnly ? words.readOnly : "";
    for (const button of list.children) {
        const theme = button.theme;
        const isCurrent = theme.id === deck.themeId;
        button.disabled = Boolean(obstacle);
        button.setAttribute("aria-selected", isCurrent);
        button.classList.toggle("current", isCurrent);
        button.classList.toggle("working", theme.id === working?.id);
        button.classList.toggle("failed", theme.id === failed?.id);
        button.querySelector(".badge").textContent = theme.id === failed?.id ? words.again : isCurrent ? words.inUse : "";
    }
    find("fromFile").disabled = Boolean(obstacle);
    showProgress(find("progress"), working ? undefined : null);
    find("message").textContent = obstacle || problem || (working ? words.fetching(nameOf(working)) : "");
    find("message").classList.toggle("problem", !obstacle && Boolean(problem));
}

function showSlides(theme) {
    if (form !== "modal" || find("slides").theme === theme)
        return;
    const pictures = (theme?.preview_urls ?? []).map(preview => {
        const picture = element("img", { alt: "" });
        showPicture(picture, `${preview.image_url}/640X360.jpg`);
        return element("div", { className: "slide" }, picture);
    });
    Object.assign(find("slides"), { theme, hidden: !theme });
    find("slides").replaceChildren(element("h2", {}, theme ? nameOf(theme) : ""), ...pictures);
}

function look(theme) {
    showSlides(theme);
    if (form === "dropdown") {
        const urls = theme.preview_urls.map(preview => preview.image_url).join(",");
        call("showHoverPreview", { id: String(theme.id), moban_type: theme.moban_type, urls });
    }
}

function tileOf(theme) {
    const button = tile({ picture: theme.theme_mb_data.cover_pic, name: nameOf(theme), className: "theme" });
    button.theme = theme;
    button.dataset.id = theme.id;
    button.querySelector(".picture").append(element("span", { className: "badge" }), element("div", { className: "spinner" }));
    button.addEventListener("click", () => apply(theme));
    for (const event of ["mouseenter", "focus"])
        button.addEventListener(event, () => look(theme));
    for (const event of form === "dropdown" ? ["mouseleave", "blur"] : [])
        button.addEventListener(event, () => call("stopHoverPreview"));
    return button;
}

function showThemes() {
    if (askedWith === null)
        return;
    const shown = themes.filter(theme =>
        (!filters.style || theme.styles.includes(filters.style)) &&
        (!filters.color || theme.color === filters.color) &&
        (!filters.brightness || theme.dark === (filters.brightness === "dark")));
    list.replaceChildren(...shown.map(tileOf));
    list.scrollTop = 0;
    show(shown.length ? "themes" : "empty");
    showSlides(shown.find(theme => theme.id === deck.themeId) ?? shown[0]);
    showState();
}

function showFilters() {
    const row = (id, key, first, names) => {
        const entries = Object.entries({ "": first, ...names }).map(([value, text]) => ({ value, text }));
        fillRow(find(id), entries, filters[key], value => {
            filters[key] = value;
            showThemes();
        });
    };
    row("styles", "style", words.all, words.styles);
    row("colors", "color", words.anyColor, words.colors);
    row("brightness", "brightness", words.all, { light: words.light, dark: words.dark });
    for (const button of find("colors").children) {
        button.title = button.textContent;
        button.style.background = swatches[button.dataset.value] ?? "";
    }
}

function showScope() {
    const entries = [{ value: "all", text: words.allSlides }, { value: "selected", text: words.selectedSlides(deck.selected) }];
    fillRow(find("scope"), entries, selectedOnly ? "selected" : "all", value => (selectedOnly = value === "selected"));
    find("scope").lastChild.disabled = !deck.selected;
}

async function showForm() {
    const entries = [{ value: 0, text: words.asWindow }, { value: 1, text: words.asPane }];
    fillRow(find("form"), entries, (await call("widgetType"))?.widgetType, widgetType => call("setWidgetType", { widgetType }));
}

// --- the deck and the list ---

// Who selects several slides means them; one is always selected.
async function readDeck(isOpening = false) {
    const [isReadOnly, counts, theme] = await Promise.all([
        call("isReadOnly"),
        call("getSlidePageCount"),
        call(form === "pane" ? "getDocumentData" : "getMasterLayoutInfo"),
    ]);
    const hasDocument = counts?.sumCount > 0 || (await call("getSlideCount")) === 0;
    const selected = counts?.selectedCount ?? 0;
    if (isOpening || selected !== deck.selected)
        selectedOnly = handedScope ? handedScope === "selected" && selected > 0 : selected > 1 && selected < counts.sumCount;
    if (isOpening)
        handedScope = null;
    deck = { themeId: Number(theme?.preview_id ?? theme?.id), slides: hasDocument ? counts.sumCount : null, selected, isReadOnly };
    showScope();
    showState();
}

async function renew() {
    const renewal = ++renewals;
    const [firstSlide] = await Promise.all([call("getRecommendData"), readDeck(true)]);
    const question = JSON.stringify(firstSlide);
    if (renewal !== renewals || question === askedWith)
        return;
    if (askedWith === null)
        show("loading");
    try {
        const body = { position: "PC-CHANGE-THEME", offset: 0, limit: 100, ...firstSlide };
        const answer = await post("/deliver/meta/v1/rec", body, patience);
        if (renewal !== renewals)
            return;
        if (!Array.isArray(answer?.items))
            throw new Error("no list");
        const isSame = askedWith !== null && JSON.stringify(answer.items) === JSON.stringify(themes);
        askedWith = question;
        if (isSame)
            return;
        themes = answer.items;
        showThemes();
    } catch (error) {
        log("error", error.message);
        if (renewal === renewals && askedWith === null)
            show(error instanceof TypeError ? "offline" : "failed");
    }
}

// --- applying ---

function end(text = "") {
    failed = text ? working : null;
    problem = failed ? text : "";
    working = null;
    isSent = false;
    showState();
}

async function fetchRecord(theme) {
    const record = await post("/proxy/download/download/adapter/v1/theme_mb", { ids: [{ id: theme.id }] }, patience);
    record.lists[0].checkLocal = true;
    record.templateInfo = { resource_id: theme.id, resource_name: theme.name, file_type: theme.file_type };
    return record;
}

async function apply(theme) {
    if (working?.id === theme.id)
        return;
    end();
    working = theme;
    showState();
    const applySelectSlide = selectedOnly;
    if ((await call("enableOneKeyApply"))?.enableOneKey && !applySelectSlide) {
        call("OneKeyApply", { id: theme.id, resource_name: theme.name, moban_type: theme.moban_type, file_type: theme.file_type });
        return;
    }
    try {
        const templateInfo = await fetchRecord(theme);
        const fonts = { lists: templateInfo.lists[0].extra?.font_list ?? [] };
        const commandType = form === "pane" ? themesTab.commandType : undefined;
        if (working === theme && !isSent) {
            isSent = true;
            call("apply", { templateInfo, fonts, applySelectSlide, commandType });
        }
    } catch (error) {
        log("error", error.message);
        if (working === theme)
            end(words.notFetched);
    }
}

// A theme whose record is still being fetched must not land on what the user has turned to meanwhile.
function forgetUnsent() {
    if (working && !isSent)
        end();
}

// --- the forms ---

function handOver(slot) {
    const extra = { bussiness: themesTab.value, entry: entrance, pageType: "home", scope: selectedOnly ? "selected" : "all", ...filters };
    call(slot, { commandType: themesTab.commandType, transferData: { transferData: { extra } } });
}

function takeHandOver() {
    const extra = window.host?.properties.extra ?? {};
    if (!("style" in extra))
        return;
    filters = { style: extra.style, color: extra.color, brightness: extra.brightness };
    handedScope = extra.scope;
    showFilters();
    showThemes();
}

async function opened() {
    if (!working)
        end();
    entrance = await call("getEntrance");
    if (form === "modal") {
        takeHandOver();
        showForm();
    }
    await renew();
}

function setUpWindow() {
    find("close").addEventListener("click", () => call("closeWindow"));
    find("toPane").addEventListener("click", () => handOver("showSideWidget"));
    find("size").addEventListener("click", async () =>
        call((await call("changeThemeWinStatus"))?.winState === "2" ? "showMinimized" : "showMaximized"));
    new ResizeObserver(() =>
        call("setDragArea", { x: 0, y: 0, width: find("openAs").offsetLeft, height: find("filters").offsetTop })).observe(find("title"));
    on("widgetTypeChange", showForm);
}

function setUpPane() {
    setUpTabs(find("tabs"), themesTab.value, takeHandOver);
    takeHandOver();
    on("onSwitchToDialogModeClicked", () => handOver("showSeparateWidget"));
    on("notifySlideEvent", () => readDeck());
    on("notifyDocumentEvent", () => {
        forgetUnsent();
        renew();
    });
    on("isNormalSlideView", answer => {
        isNormalView = answer.isNormalView;
        showState();
    });
}

on("updateEntrance", answer => (entrance = answer.entrance));
on("onDownloadError", id => working?.id === Number(id) && end(words.notFetched));
on("onDownloadSuccess", id => working?.id === Number(id) && end());
on("applyFailure", () => isSent && end(words.notApplied));
on("applyDropped", () => isSent && end());
on("applySuccess", () => readDeck());
on("notifyHidden", forgetUnsent);
on("changeThemeHiddenCef", forgetUnsent);

document.body.classList.add(form);
addStates(list, renew);
start(texts).then(table => {
    words = table;
    for (const button of document.querySelectorAll("[data-tip]")) {
        button.title = words[button.dataset.tip];
        button.setAttribute("aria-label", button.title);
    }
    find("more").addEventListener("click", () => handOver("showSeparateWidget"));
    find("fromFile").addEventListener("click", () => call("convertSelectPres"));
    showFilters();
    if (form === "pane")
        setUpPane();
    else
        onEscape(() => call("closeWindow"));
    if (form === "modal")
        setUpWindow();
    on("notifyDisplay", opened);
    call("webLoadFinish");
    opened();
});
