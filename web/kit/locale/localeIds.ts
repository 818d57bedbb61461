export enum KitLocaleId {
  zhCN = 'zh-CN',
  enUS = 'en-US',
  zhHant = 'zh-Hant',
  zhTW = 'zh-TW',
  koKR = 'ko-KR',
}
