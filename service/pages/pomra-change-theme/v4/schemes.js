// What all pages of colour schemes share: the cards, the choices, and what pointing and clicking do.

import { call, on } from "/beautifypando/common/page.js";
import { element, fillRow } from "/beautifypando/common/parts.js";

const firstDarkStyle = 3;
const hoverPause = 150;

export const form = ["pane", "dropdown"].find(name => location.hash.startsWith(`#/${name}`)) ?? "modal";
export const commandType = form === "pane" ? "changeColor" : undefined;

export const choice = { style: 1, scope: "all", smartChangeColor: false, changeTitleColor: false };
let words = {};
let deckColors = [];
let isNormalView = true;
let problem = "";
let shown = null; // the scheme that the slide is previewed in
let timer = 0;
let redraw = () => {};

const isDark = style => style >= firstDarkStyle;
const plain = color => color.replace("#", "").toUpperCase();

// Ground and text of a slide in the chosen style. Schemes list dark 1, light 1, dark 2, light 2, six accents.
function lookOf(colors) {
    const [ground, text] = { 1: [1, 0], 2: [3, 0], 3: [2, 1], 4: [0, 1] }[choice.style];
    return { ground: colors[ground], text: colors[text], accents: colors.slice(4, 10) };
}

function argumentsFor(scheme) {
    return {
        method: "ChangeColor",
        color: { color_scheme: scheme.colors.map(color => `#${plain(color)}`) },
        style: choice.style,
        commandType,
    };
}

// --- the slide ---

function preview(scheme) {
    clearTimeout(timer);
    timer = setTimeout(() => {
        shown = scheme;
        call("preview", { ...argumentsFor(scheme), callback: "onColorPreview" });
    }, hoverPause);
}

function stopPreview() {
    clearTimeout(timer);
    if (shown)
        call("stopPreview", { commandType });
    shown = null;
}

window.onColorPreview = () => {};

export async function apply(scheme) {
    stopPreview();
    problem = "";
    showMessage();
    const answer = await call("apply", {
        ...argumentsFor(scheme),
        templateId: scheme.id ?? 0,
        applySelectSlide: choice.scope === "selected",
        applyMasterStyle: choice.scope === "design",
        smartChangeColor: choice.smartChangeColor,
        changeTitleColor: choice.changeTitleColor,
        isRefreshThumb: true,
    });
    if (answer?.is_ok && form !== "pane") {
        call(location.hash.includes("/generate/") ? "closeWidget" : "closeWindow");
        return;
    }
    problem = answer?.is_ok ? "" : words.notApplied;
    await readDeck();
}

// --- what is shown ---

export function nameOf(scheme) {
    return scheme.name ?? scheme.names?.[document.documentElement.lang] ?? scheme.names?.en ?? "";
}

// `tools`: buttons of its own, as [sign, text, action].
export function card(scheme, tools = []) {
    const look = lookOf(scheme.colors.map(color => `#${plain(color)}`));
    const bars = element("span", { className: "bars" }, ...look.accents.map(color => {
        const bar = element("i");
        bar.style.background = color;
        return bar;
    }));
    const slide = element("span", { className: "slide" }, element("b", {}, "Aa"), bars);
    slide.style.background = look.ground;
    slide.style.color = look.text;
    const isCurrent = scheme.colors.every((color, at) => plain(color) === deckColors[at]);
    const name = element("span", { className: "name" }, isCurrent ? words.inUse : nameOf(scheme));
    const button = element("button", { className: "tile scheme", title: nameOf(scheme), disabled: !isNormalView }, slide, name);
    button.setAttribute("role", "option");
    button.setAttribute("aria-selected", isCurrent);
    button.dataset.id = scheme.id ?? "";
    button.addEventListener("click", () => apply(scheme));
    for (const event of ["mouseenter", "focus"])
        button.addEventListener(event, () => preview(scheme));
    for (const event of ["mouseleave", "blur"])
        button.addEventListener(event, stopPreview);
    const more = tools.map(([sign, text, action]) => {
        const tool = element("button", { className: "tool", title: text, onclick: action }, sign);
        tool.setAttribute("aria-label", `${text}: ${nameOf(scheme)}`);
        return tool;
    });
    return element("div", { className: "card" }, button, ...more);
}

function showMessage() {
    const message = document.getElementById("message");
    message.textContent = isNormalView ? problem : words.wrongView;
    message.classList.toggle("problem", isNormalView && Boolean(problem));
}

export function tell(text) {
    problem = text;
    showMessage();
}

async function changeSwitch(values) {
    Object.assign(choice, values);
    await call("setThemeColorSwitchData", values);
    await call("changeBeautifyMode", { commandType });
}

function switchRow(key, text) {
    const box = element("input", { type: "checkbox", id: key, checked: choice[key] });
    box.addEventListener("change", () => changeSwitch({ [key]: box.checked }));
    return element("label", { className: "switch" }, box, text);
}

function chooseStyle(style) {
    const changesBrightness = isDark(style) !== isDark(choice.style);
    choice.style = style;
    if (changesBrightness && !choice.smartChangeColor) {
        document.getElementById("smartChangeColor").checked = true;
        changeSwitch({ smartChangeColor: true });
    }
    redraw();
}

// The grounds and the two switches.
export function options() {
    const grounds = element("div", { id: "grounds", className: "choices" });
    fillRow(grounds, words.grounds.map((text, at) => ({ value: at + 1, text })), choice.style, chooseStyle);
    return element("div", { id: "options" }, element("span", { className: "label" }, words.background), grounds,
        switchRow("smartChangeColor", words.smart), switchRow("changeTitleColor", words.titles));
}

export function scopeRow() {
    const scope = element("div", { id: "scope", className: "choices" });
    scope.setAttribute("aria-label", words.slides);
    const entries = ["all", "selected", "design"].map(value => ({ value, text: words[value] }));
    fillRow(scope, entries, choice.scope, value => (choice.scope = value));
    return scope;
}

export function messageLine() {
    const message = element("p", { id: "message" });
    message.setAttribute("role", "status");
    return message;
}

// --- the deck ---

export async function readDeck() {
    deckColors = ((await call("getCurrentThemeColor")) ?? []).map(plain);
    redraw();
    showMessage();
    return deckColors;
}

export function setUp(table, draw) {
    words = table;
    redraw = draw;
}

// At each opening: the switches as they suit the deck, its colours and its brightness.
export async function open() {
    await call("suggestColorSwitches");
    const [switches, dark] = await Promise.all([call("getThemeColorSwitchData"), call("hasDarkGrounds")]);
    Object.assign(choice, {
        style: dark ? firstDarkStyle : 1,
        smartChangeColor: Boolean(switches?.smartChangeColor),
        changeTitleColor: Boolean(switches?.changeTitleColor),
    });
    return readDeck();
}

on("isNormalSlideView", answer => {
    isNormalView = answer.isNormalView || Boolean(answer.isMasterView); // masters take colours, too
    redraw();
    showMessage();
});
on("notifySlideEvent", readDeck);
on("notifyHidden", stopPreview);
