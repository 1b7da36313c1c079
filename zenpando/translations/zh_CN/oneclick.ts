<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>slide_theme::IOneClickThemeService</name>
    <message>
        <source>Signing in ...</source>
        <translation>正在登录…</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastProgress</name>
    <message>
        <source>Changing theme ...</source>
        <translation>正在更换主题…</translation>
    </message>
    <message>
        <source>stop Esc</source>
        <translation>停止 Esc</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastFailed</name>
    <message>
        <source>Network service error, please try again later.</source>
        <translation>网络服务异常，请稍后重试。</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastQWidget</name>
    <message>
        <source>download font ...</source>
        <translation>正在下载字体…</translation>
    </message>
</context>
</TS>
