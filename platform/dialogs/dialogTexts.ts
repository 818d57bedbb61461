const ENGLISH = {
  open: 'Open',
  save: 'Save',
  chooseFolder: 'Choose folder',
  cancel: 'Cancel',
  ok: 'OK',
  replace: 'Replace',
  up: 'Up one folder',
  folder: 'Folder',
  fileName: 'Name',
  fileType: 'File type',
  allFiles: 'All files',
  home: 'Home',
  desktop: 'Desktop',
  documents: 'Documents',
  downloads: 'Downloads',
  empty: 'Nothing to choose in this folder.',
  unreadable: '"{name}" cannot be opened.',
  missing: '"{name}" was not found.',
  changed: '"{name}" has been replaced by another folder. Check it and try again.',
  replaces: '"{name}" already exists. Replace it?',
  unsavedTitle: 'File not saved',
  unsaved: '"{name}" could not be saved. Save it again, or in another place.',
  onComputer: '{title} (on the computer {name})',
  openElsewhere: 'The console is open elsewhere',
  elsewhereLoses: 'Another tab or browser shows it. When you use it here, what is not saved there is lost.',
  useHere: 'Use it here',
  ended: 'The console has ended',
  opensAgain: 'This page opens it again as soon as it runs.',
};

export type DialogTexts = typeof ENGLISH;

const SIMPLIFIED_CHINESE: DialogTexts = {
  open: '打开',
  save: '保存',
  chooseFolder: '选择文件夹',
  cancel: '取消',
  ok: '确定',
  replace: '替换',
  up: '上一级',
  folder: '文件夹',
  fileName: '名称',
  fileType: '文件类型',
  allFiles: '所有文件',
  home: '主目录',
  desktop: '桌面',
  documents: '文档',
  downloads: '下载',
  empty: '此文件夹中没有可选的内容',
  unreadable: '无法打开“{name}”',
  missing: '找不到“{name}”',
  changed: '“{name}”已被另一个文件夹替换，请查看后重试',
  replaces: '“{name}”已存在，是否替换？',
  unsavedTitle: '文件未保存',
  unsaved: '未能保存“{name}”，请重新保存，或换一个位置保存',
  onComputer: '{title}（位于计算机 {name}）',
  openElsewhere: '控制软件已在别处打开',
  elsewhereLoses: '另一个标签页或浏览器正在显示它。在此处使用后，那里未保存的内容将丢失。',
  useHere: '在此处使用',
  ended: '控制软件已退出',
  opensAgain: '控制软件再次运行后，此页面会自动打开它。',
};

const TRADITIONAL_CHINESE: DialogTexts = {
  open: '開啟',
  save: '儲存',
  chooseFolder: '選擇資料夾',
  cancel: '取消',
  ok: '確定',
  replace: '取代',
  up: '上一層',
  folder: '資料夾',
  fileName: '名稱',
  fileType: '檔案類型',
  allFiles: '所有檔案',
  home: '個人資料夾',
  desktop: '桌面',
  documents: '文件',
  downloads: '下載',
  empty: '此資料夾中沒有可選的項目',
  unreadable: '無法開啟「{name}」',
  missing: '找不到「{name}」',
  changed: '「{name}」已被另一個資料夾取代，請查看後再試',
  replaces: '「{name}」已存在，要取代嗎？',
  unsavedTitle: '檔案未儲存',
  unsaved: '未能儲存「{name}」，請重新儲存，或換一個位置儲存',
  onComputer: '{title}（位於電腦 {name}）',
  openElsewhere: '控制軟體已在別處開啟',
  elsewhereLoses: '另一個分頁或瀏覽器正在顯示它。在此處使用後，那裡未儲存的內容將遺失。',
  useHere: '在此處使用',
  ended: '控制軟體已結束',
  opensAgain: '控制軟體再次執行後，此頁面會自動開啟它。',
};

/** The title and the text of the box for a file that could not be saved where it should be. */
export function describeUnsavedFile(name: string): [title: string, text: string] {
  const { unsavedTitle, unsaved } = getDialogTexts();
  return [unsavedTitle, unsaved.replace('{name}', () => name)];
}

let systemLocale = Intl.DateTimeFormat().resolvedOptions().locale;

/** The language of the system on which the operator sees the console, as a tag such as "zh-Hant-TW". */
export const getSystemLocale = () => systemLocale;

/** Notes what a browser elsewhere prefers, since its user knows nothing of the system here. */
export function setSystemLocale(locale = systemLocale): void {
  systemLocale = locale;
}

/** The texts of the dialogs. Like the system's own dialogs, these speak the system's language. */
export function getDialogTexts(locale = systemLocale): DialogTexts {
  if (!locale.startsWith('zh')) return ENGLISH;
  return /Hant|TW|HK|MO/.test(locale) ? TRADITIONAL_CHINESE : SIMPLIFIED_CHINESE;
}
