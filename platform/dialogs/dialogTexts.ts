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
  replaces: '"{name}" exists already. Replace it?',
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
  empty: '此文件夹中没有可选的内容。',
  unreadable: '无法打开“{name}”。',
  missing: '找不到“{name}”。',
  replaces: '“{name}”已存在，是否替换？',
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
  empty: '此資料夾中沒有可選的項目。',
  unreadable: '無法開啟「{name}」。',
  missing: '找不到「{name}」。',
  replaces: '「{name}」已存在，要取代嗎？',
};

/** Like the system's own dialogs, these speak the system's language. */
export function getDialogTexts(locale = Intl.DateTimeFormat().resolvedOptions().locale): DialogTexts {
  if (!locale.startsWith('zh')) return ENGLISH;
  return /Hant|TW|HK|MO/.test(locale) ? TRADITIONAL_CHINESE : SIMPLIFIED_CHINESE;
}
