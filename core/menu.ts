/*
 * Builds the macOS menu bar as plain data and hands it to the platform. The system's locale is
 * reduced to one of three languages, whose position picks the same column from each row of texts.
 * A text's key also names the item's standard action unless an exception is listed, so one key
 * yields both label and behaviour. The two help items differ: they open an address through the
 * platform.
 */
import type { MenuItem, Platform } from '../platform/index';
import { warnOf } from './log';

/** The addresses of the two help items: the project of the browser that shows the pages. */
const HELP_ADDRESSES = { reportIssue: 'https://issues.chromium.org', learnMore: 'https://www.chromium.org' };

/**
 * The order is binding: a language's index here is its column in TEXTS, so 'zh-TW' at index 1
 * picks '編輯' for edit. Reordering or inserting a language means changing each row.
 */
const LANGUAGES = ['zh-CN', 'zh-TW', 'en'] as const;
type MenuLanguage = (typeof LANGUAGES)[number];

/** The texts of the menu, each in the order of the languages. */
const TEXTS = {
  about: ['关于', '關於', 'About'],
  services: ['服务', '服務', 'Services'],
  hide: ['隐藏', '隱藏', 'Hide'],
  hideOthers: ['隐藏其他', '隱藏其他', 'Hide Others'],
  showAll: ['显示全部', '顯示全部', 'Show All'],
  quit: ['退出', '退出', 'Quit'],
  edit: ['编辑', '編輯', 'Edit'],
  undo: ['撤销', '復原', 'Undo'],
  redo: ['重做', '重做', 'Redo'],
  cut: ['剪切', '剪下', 'Cut'],
  copy: ['复制', '複製', 'Copy'],
  paste: ['粘贴', '貼上', 'Paste'],
  pasteAndMatchStyle: ['粘贴并匹配样式', '貼上並符合樣式', 'Paste and Match Style'],
  delete: ['删除', '刪除', 'Delete'],
  selectAll: ['全选', '全選', 'Select All'],
  speech: ['语音', '語音', 'Speech'],
  startSpeaking: ['开始朗读', '開始朗讀', 'Start Speaking'],
  stopSpeaking: ['停止朗读', '停止朗讀', 'Stop Speaking'],
  view: ['视图', '檢視', 'View'],
  reload: ['重新加载', '重新載入', 'Reload'],
  forceReload: ['强制重新加载', '強制重新載入', 'Force Reload'],
  toggleDevTools: ['开发者工具', '開發者工具', 'Toggle Developer Tools'],
  actualSize: ['实际大小', '實際大小', 'Actual Size'],
  zoomIn: ['放大', '放大', 'Zoom In'],
  zoomOut: ['缩小', '縮小', 'Zoom Out'],
  toggleFullScreen: ['全屏', '全螢幕', 'Toggle Full Screen'],
  window: ['窗口', '視窗', 'Window'],
  minimize: ['最小化', '最小化', 'Minimize'],
  zoom: ['缩放', '縮放', 'Zoom'],
  bringAllToFront: ['全部前置', '全部前置', 'Bring All to Front'],
  help: ['帮助', '說明', 'Help'],
  reportIssue: ['报告问题', '回報問題', 'Report Issue'],
  learnMore: ['了解更多', '了解更多', 'Learn More'],
} as const;

type TextKey = keyof typeof TEXTS;

/** The items whose standard action has another name than their text. */
const ROLES: Partial<Record<TextKey, string>> = {
  showAll: 'unhide',
  actualSize: 'resetZoom',
  toggleFullScreen: 'togglefullscreen',
  bringAllToFront: 'front',
};

/**
 * The traditional variants are tested first, since the plain 'zh' check would take them as well.
 * The script counts before the region: 'zh-Hans-HK' misses the pattern and gives 'zh-CN'.
 */
export function getSystemLanguage(locale: string): MenuLanguage {
  if (/^zh-(Hant|TW|HK)/.test(locale)) return 'zh-TW';
  return locale.startsWith('zh') ? 'zh-CN' : 'en';
}

/** The menu bar of macOS: standard actions only, in the language of the system. */
export function createMenuTemplate(
  platform: Pick<Platform, 'getLocale' | 'openExternal'>,
  appName: string,
): MenuItem[] {
  // Read once for each template, so a later change of locale needs a new template.
  const column = LANGUAGES.indexOf(getSystemLanguage(platform.getLocale()));
  const label = (key: TextKey) => TEXTS[key][column];
  // Without an entry in ROLES the key itself is the role: copy stays 'copy', while showAll becomes
  // 'unhide'. Renaming a key in TEXTS therefore changes the action too.
  const act = (key: TextKey): MenuItem => ({ label: label(key), role: ROLES[key] ?? key });
  const open = (key: keyof typeof HELP_ADDRESSES): MenuItem => ({
    label: label(key),
    // The click handler returns nothing, so a rejected promise has to be caught here.
    click: () => void platform.openExternal(HELP_ADDRESSES[key]).catch(warnOf('[menu]')),
  });
  // One separator object stands in several places, so changing it would change them all.
  const line: MenuItem = { type: 'separator' };
  const speech = { label: label('speech'), submenu: [act('startSpeaking'), act('stopSpeaking')] };

  return [
    {
      label: appName,
      submenu: [
        ...[act('about'), line, act('services'), line],
        ...[act('hide'), act('hideOthers'), act('showAll'), line, act('quit')],
      ],
    },
    {
      label: label('edit'),
      submenu: [
        ...[act('undo'), act('redo'), line],
        ...[act('cut'), act('copy'), act('paste'), act('pasteAndMatchStyle'), act('delete'), line],
        ...[act('selectAll'), line, speech],
      ],
    },
    {
      label: label('view'),
      submenu: [
        ...[act('reload'), act('forceReload'), act('toggleDevTools'), line],
        ...[act('actualSize'), act('zoomIn'), act('zoomOut'), line, act('toggleFullScreen')],
      ],
    },
    { label: label('window'), submenu: [act('minimize'), act('zoom'), line, act('bringAllToFront')] },
    { label: label('help'), submenu: [open('reportIssue'), open('learnMore')] },
  ];
}

/**
 * On systems other than macOS this does nothing; the system is a parameter with the running one as
 * default.
 */
export function setApplicationMenu(platform: Platform, appName: string, system = process.platform): void {
  if (system === 'darwin') platform.setApplicationMenu(createMenuTemplate(platform, appName));
}
