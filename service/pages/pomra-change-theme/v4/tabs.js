// The tabs of the pane beside the slide. Each is a page of its own.

import { call, on } from "/beautifypando/common/page.js";
import { fillRow } from "/beautifypando/common/parts.js";

export const tabs = {
    THEME_MB: { widgetType: 0, commandType: "changeTheme" },
    DESIGN_COLOR: { widgetType: 1, commandType: "changeColor" },
    FONT: { widgetType: 2, commandType: "changeFont" },
};

const names = {
    en: { THEME_MB: "Themes", DESIGN_COLOR: "Colors", FONT: "Fonts" },
    zh: { THEME_MB: "主题", DESIGN_COLOR: "配色", FONT: "字体" },
};

export function openTab(tab) {
    location.hash = `#/pane/home/${tab}`;
    location.reload();
}

// Whoever opens the pane may mean another tab than the one that it shows. What they meant stays on record after that; a
// tab that somebody has opened since stands in the address.
export function setUpTabs(row, current, onHandOver = () => {}) {
    const follow = () => {
        const wanted = window.host?.properties.extra?.bussiness;
        if (wanted in tabs && wanted !== current)
            openTab(wanted);
    };
    if (!location.hash.endsWith(`/${current}`))
        follow();
    const words = names[document.documentElement.lang] ?? names.en;
    fillRow(row, Object.keys(tabs).map(value => ({ value, text: words[value] })), current, openTab);
    call("switchThemeWidget", { widgetType: tabs[current].widgetType });
    on("onQuarxPushUIEvent", () => {
        follow();
        onHandOver();
    });
}
