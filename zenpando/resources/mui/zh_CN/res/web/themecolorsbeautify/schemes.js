// The colour schemes that are there without a connection. Pointing at one shows it on the slide, a click applies it.
(function () {
  'use strict';
  const element = function (tag, className, words) {
    const made = document.createElement(tag);
    made.className = className || '';
    if (words) made.textContent = words;
    return made;
  };
  const argumentsFor = function (scheme) {
    return { method: 'ChangeColor', color: { color_scheme: scheme.colors }, style: 1, callback: 'onPreview' };
  };
  window.onPreview = function () {};
  let timer = 0;

  function stop() {
    clearTimeout(timer);
    host.call('stopPreview');
  }

  function cardOf(scheme) {
    const card = element('button', 'card');
    const slide = element('span', 'slide', 'Aa');
    const bars = element('span', 'bars');
    scheme.colors.slice(4, 10).forEach(function (color) {
      bars.appendChild(element('i')).style.background = color;
    });
    slide.style.color = scheme.colors[0];
    slide.style.background = scheme.colors[1];
    slide.appendChild(bars);
    card.append(slide, element('span', 'name', scheme.name));
    const look = function () {
      clearTimeout(timer);
      timer = setTimeout(function () { host.call('preview', argumentsFor(scheme)); }, 150);
    };
    ['mouseenter', 'focus'].forEach(function (event) { card.addEventListener(event, look); });
    ['mouseleave', 'blur'].forEach(function (event) { card.addEventListener(event, stop); });
    card.addEventListener('click', function () {
      stop();
      host.call('apply', Object.assign(argumentsFor(scheme), { isRefreshThumb: true })).then(function (answer) {
        if (answer && answer.is_ok) host.call('closeWindow');
        else document.getElementById('message').textContent = text("The colors weren't changed.");
      });
    });
    return card;
  }

  function load() {
    const kinds = [['custom', 'My schemes'], ['local', 'Built-in']];
    Promise.all(kinds.map(function (kind) {
      return host.call('getSystemColorScheme', { colorSchemeType: kind[0] });
    })).then(function (answers) {
      const schemes = document.getElementById('schemes');
      schemes.textContent = '';
      answers.forEach(function (answer, at) {
        if (!answer || !answer.data) return;
        const cards = element('div', 'cards');
        answer.data.forEach(function (scheme) { cards.appendChild(cardOf(scheme)); });
        schemes.append(element('h2', '', text(kinds[at][1])), cards);
      });
    });
  }

  document.getElementById('again').onclick = function () { host.call('reloadOnlineWebDialog'); };
  document.addEventListener('keydown', function (event) {
    if (event.key === 'Escape') host.call('closeWindow');
  });
  host.on('notifyDisplay', load);
  load();
})();
