import { SharedSlot } from '../instances/sharedSlot';
import { isLocaleId, LocaleId } from '../messages/localeId';
import type { RuntimeConfig } from './configScript';
import { BASIC_CONSOLE_RUNTIMES, PRO_CONSOLE_RUNTIMES, SCREEN_RUNTIMES } from './runtimeGroups';

/** The configuration that was set last, with its languages as the page names them. */
export type PageConfig = Partial<Omit<RuntimeConfig, 'supportLang'> & { supportLang: LocaleId[] }>;

/** The kind of console. At most one flag is true; all are absent before the first `setConfig`. */
export interface ExpandConfig {
  isSmallConsole?: boolean;
  isBigConsole?: boolean;
  IsNormalScreen?: boolean;
}

const LOCALES_BY_SHORT_CODE = new Map([
  ['us', LocaleId.enUS],
  ['zh', LocaleId.zhCN],
  ['zh-Hant', LocaleId.zhTW],
  ['ko', LocaleId.koKR],
]);

const slot: SharedSlot<ConfigManage> = new SharedSlot(
  () => new ConfigManage(),
  '[ConfigManage] 使用壳层注入实例替换 chunk 本地配置单例',
);

export class ConfigManage {
  static getInstance = () => slot.get();
  static setSharedInstance = (instance?: ConfigManage | null) => slot.adopt(instance);
  /** Gives the configuration, or nothing while no instance exists. */
  static getCfg = () => slot.peek()?.getConfig();
  /** Gives the kind of console, or nothing while no instance exists. */
  static getExpandCfg = () => slot.peek()?.getExpandCfg();

  private cfg: PageConfig = {};
  private expandCfg: ExpandConfig = {};
  private initLang = LocaleId.zhCN;
  private pcUUID = '';

  /** Merges a record into the configuration. Languages and console kind follow this record alone, so pass it whole. */
  setConfig(given: Partial<RuntimeConfig>): void {
    const runsOn = (group: readonly string[]) => group.includes(given.runtime ?? '');
    this.cfg = { ...this.cfg, ...given, supportLang: toLocaleIds(given.supportLang) };
    this.expandCfg = {
      isSmallConsole: runsOn(BASIC_CONSOLE_RUNTIMES),
      isBigConsole: runsOn(PRO_CONSOLE_RUNTIMES),
      IsNormalScreen: runsOn(SCREEN_RUNTIMES),
    };
  }

  getConfig(): PageConfig {
    return this.cfg;
  }

  getExpandCfg(): ExpandConfig {
    return this.expandCfg;
  }

  setInitLang(language: LocaleId): void {
    this.initLang = language;
  }

  getInitLang(): LocaleId {
    return this.initLang;
  }

  /** The id by which a small console knows the computer that it is bound to. */
  setPCUUID(uuid: string): void {
    this.pcUUID = uuid;
  }

  getPCUUID(): string {
    return this.pcUUID;
  }
}

/**
 * Turns language codes into locale ids. Locale ids stay, because a worker is given the record that the page has already
 * set. Unknown codes are dropped.
 */
function toLocaleIds(codes: unknown): LocaleId[] {
  if (!Array.isArray(codes)) return [];
  return [...new Set(codes.map((code) => LOCALES_BY_SHORT_CODE.get(code) ?? code).filter(isLocaleId))];
}
