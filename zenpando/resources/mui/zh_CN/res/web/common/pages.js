// Shared by the small pages: texts in the user's language, the skin, and the buttons' calls.
(function () {
  'use strict';
  const texts = {
    zh: {
      'Loading…': '加载中…', 'Loading the templates…': '正在加载模板…', 'No connection': '网络连接失败',
      'Check the network and try again.': '请检查网络后重试。', 'Try Again': '重试', 'Close': '关闭',
      'This page is gone': '页面不存在', 'Try again later.': '请稍后再试。', 'Downloading…': '正在下载…',
      'The download failed': '下载失败', 'Cancel': '取消', 'Applying…': '正在应用…',
      'Applying the theme…': '正在应用主题…', 'Downloading the theme…': '正在下载主题…',
      "The theme wasn't applied": '未能应用主题', 'Your slides are as they were.': '幻灯片保持原样。',
      'Downloading fonts…': '正在下载字体…', 'Change Theme': '更换主题',
      'Change Colors': '更换配色', 'Color Schemes': '配色方案', 'My schemes': '我的配色', 'Built-in': '内置',
      'Without a connection you have your own schemes and the built-in ones.': '当前无法连接网络，可使用自己的配色和内置配色。',
      "The colors weren't changed.": '未能更换配色。', 'Changing the colors…': '正在更换配色…',
      'Download': '下载', 'Looking for the template…': '正在查找模板…', 'Try again in %1 s.': '请在 %1 秒后重试。',
      'Try again in %1 min.': '请在 %1 分钟后重试。',
      'Try again in %1 h.': '请在 %1 小时后重试。', 'Too many downloads': '下载过于频繁', 'Download limit reached': '已达下载上限',
      'This template is no longer offered.': '该模板已下架。',
      'You have used all downloads for today.': '今日下载次数已用完。',
      'You have used all downloads for this month.': '本月下载次数已用完。'
    }
  };
  const query = new URLSearchParams(location.search);
  const chinese = (query.get('lang') || navigator.language || '').startsWith('zh');
  window.text = function (english) { return (chinese && texts.zh[english]) || english; };

  document.addEventListener('DOMContentLoaded', function () {
    const root = document.documentElement;
    root.lang = chinese ? 'zh-CN' : 'en';
    document.title = window.text(document.title);
    document.querySelectorAll('[data-text]').forEach(function (element) {
      element.textContent = window.text(element.dataset.text);
    });
    const close = document.getElementById('close');
    if (close) {
      close.hidden = query.get('closebtn') !== '1';
      close.onclick = function () { host.call('closeWindow'); };
    }
    const retry = document.getElementById('retry');
    if (retry && !retry.onclick) retry.onclick = function () { host.call('reload'); };
    if (!window.host) { root.classList.add('ready'); return; }
    const followSkin = function () {
      host.call('getAppInfo').then(function (info) {
        root.classList.toggle('dark', Boolean(info && info.isDark));
        root.classList.add('ready');
      });
    };
    followSkin();
    host.on('skinChanged', followSkin);
    host.call('webLoadFinish');
  });
})();
