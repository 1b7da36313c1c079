// Colour schemes for one diagram: shown on the slide under the pointer, kept by a click. For pages whose page API has
// "getColorSchemeList", or that bring a list of the same form.

import { call, parse } from "../common/page.js";
import { element, mark } from "../common/parts.js";

export const colorTexts = {
    en: { colors: "Colors", themeColors: "Theme colors", scheme: number => `Color scheme ${number}` },
    zh: { colors: "颜色", themeColors: "主题颜色", scheme: number => `配色方案 ${number}` },
};

// `choose(id)` takes a scheme, `hover(id)` shows it, `leave()` takes that back.
export async function colorSwatches(frame, { list, used = "", choose, hover, leave }) {
    const groups = list ?? parse(await call("getColorSchemeList")) ?? [];
    const row = element("div", { className: "swatches" });
    row.setAttribute("role", "radiogroup");
    const schemes = groups.flatMap(group => group.list);
    row.append(...schemes.map(({ id, colors, name }) => {
        const button = element("button", { title: name ? name : id === "0" ? frame.words.themeColors : frame.words.scheme(id) },
            ...colors.map(color => {
                const part = element("i");
                part.style.background = color;
                return part;
            }));
        button.setAttribute("role", "radio");
        button.setAttribute("aria-label", button.title);
        button.dataset.color = id;
        button.onmouseenter = () => frame.busy || hover?.(id);
        button.onmouseleave = () => frame.busy || leave?.();
        button.onclick = () => {
            if (frame.busy)
                return;
            mark(row, button);
            choose(id);
        };
        return button;
    }));
    mark(row, [...row.children].find(button => button.dataset.color === used));
    return row;
}

// For diagrams whose colours the page API can show on the slide itself.
export const liveColors = {
    hover: colorID => call("beginOpPreview", { actionType: 2, colorID }),
    leave: () => call("endOpPreview"),
    choose: colorID => call("setColorScheme", { colorID }),
};
