<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KPandoChangeLibaryThemeCommand</name>
    <message>
        <source>Theme library</source>
        <translation>主题库</translation>
    </message>
</context>
<context>
    <name>KStyleCloneBaseCommand</name>
    <message>
        <source>From file</source>
        <translation>来自文件</translation>
    </message>
</context>
<context>
    <name>KPandoConvertTemplateFromFileCommand</name>
    <message>
        <source>Style Clone</source>
        <translation>风格克隆</translation>
    </message>
</context>
<context>
    <name>KxThemeShowWidgetCommand</name>
    <message>
        <source>changeTheme</source>
        <translation>更换主题</translation>
    </message>
    <message>
        <source>changeColor</source>
        <translation>更换配色</translation>
    </message>
    <message>
        <source>changeFont</source>
        <translation>更换字体</translation>
    </message>
    <message>
        <source>feedback question</source>
        <translation>问题反馈</translation>
    </message>
    <message>
        <source>switch to dialog</source>
        <translation>切换到窗口</translation>
    </message>
</context>
<context>
    <name>KxThemeShowWidgetCommandVy</name>
    <message>
        <source>changeTheme</source>
        <translation>更换主题</translation>
    </message>
</context>
<context>
    <name>KxThemeSettingsWidgetBase</name>
    <message>
        <source>allow auto switch</source>
        <translation>允许自动打开</translation>
    </message>
</context>
<context>
    <name>KxThemeSettingsWidget</name>
    <message>
        <source>set default mode popup</source>
        <translation>默认以窗口打开</translation>
    </message>
    <message>
        <source>set default mode task pane</source>
        <translation>默认以任务窗格打开</translation>
    </message>
</context>
<context>
    <name>KxThemeMoreWidget</name>
    <message>
        <source>Setting</source>
        <translation>设置</translation>
    </message>
    <message>
        <source>Set default mode popup</source>
        <translation>默认以窗口打开</translation>
    </message>
    <message>
        <source>Set default mode task pane</source>
        <translation>默认以任务窗格打开</translation>
    </message>
</context>
<context>
    <name>KxPandoChangeThemeInlineItem</name>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
</context>
<context>
    <name>KxPandoChangeThemeInlineCommand</name>
    <message>
        <source>Image Preview</source>
        <translation>图片预览</translation>
    </message>
</context>
<context>
    <name>KxThemeJsApi</name>
    <message>
        <source>Hint</source>
        <translation>提示</translation>
    </message>
    <message>
        <source>The custom theme template will be deleted. Please confirm</source>
        <translation>将删除此自定义主题模板，请确认</translation>
    </message>
    <message>
        <source>Confirm delete</source>
        <translation>确认删除</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Theme Pane</source>
        <translation>主题窗格</translation>
    </message>
    <message>
        <source>Theme Window</source>
        <translation>主题窗口</translation>
    </message>
    <message>
        <source>Theme</source>
        <translation>主题</translation>
    </message>
    <message>
        <source>Style Clone</source>
        <translation>风格克隆</translation>
    </message>
    <message>
        <source>Change Theme</source>
        <translation>更换主题</translation>
    </message>
    <message>
        <source>More Theme</source>
        <translation>更多主题</translation>
    </message>
    <message>
        <source>Themes</source>
        <translation>主题库</translation>
    </message>
</context>
</TS>
