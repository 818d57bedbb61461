/*
 * Reads and changes language settings kept in four places: a registry value of the product, the
 * settings of the operating system, a JSON file in the resources folder and the packaged
 * configuration. Commands run through `tools`, and `runTool` turns a failed one into an error,
 * which the reading requests replace with a fallback. Changes of the JSON file queue up behind one
 * promise that belongs to a single call of `createLanguageRequests`, so requests made by separate
 * calls do not wait for each other.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { release } from 'node:os';
import { join } from 'node:path';
import { resolveWindowsPowerShellPath } from '../../utils/windowsPowerShell';
import { EncryptionAndDecryption } from '../encryptionAndDecryption';
import { appLog, messageOf } from '../log';
import { isRecord, type PackagedConfig } from '../packagedConfig';
import { getAppRoot, getResourcesPath } from '../packagedPath';
import type { SystemTools } from '../systemTools';
import { ShellCode } from './shellResult';

/**
 * Holds no root, because PowerShell wants `HKLM:\` in front of it and `reg` wants
 * `HKEY_LOCAL_MACHINE\`.
 */
const PRODUCT_KEY = 'SOFTWARE\\WOW6432Node\\Vesko';
/**
 * The answer of `getSystemLang` when the lookup fails or finds nothing.
 */
const DEFAULT_SYSTEM_LANGUAGE = 'zh-CN';
/**
 * Offered when the configuration names no languages or cannot be read.
 */
const DEFAULT_OFFERED = ['zh', 'us'];
/** The group of all users, by the identifier that it has in every language of the system. */
const EVERYONE = '*S-1-1-0';

interface LanguageHost {
  tools: SystemTools;
  /**
   * Decides which registry value is read on Windows; left out, it is the release of the running
   * system.
   */
  systemRelease?: string;
}

/** The languages of the installation, the system and this build. What a value means is up to the pages. */
export function createLanguageRequests({ tools, systemRelease = release() }: LanguageHost) {
  // A function, so the resources path is looked up at each use and not once at creation.
  const getLanguageFile = () => join(getResourcesPath(), 'language.json');
  /** The last change of that file. Each waits for the one before, or an older choice could be written last. */
  let lastWritten = Promise.resolve();

  // Errors are left to `getSystemLang`, which logs them and falls back to the default.
  async function readSystemLang(): Promise<string | undefined> {
    if (tools.system === 'win32') {
      // `10.0.22000` takes the first way and `6.1.7601` the second.
      return systemRelease.startsWith('10') ? readLanguagesOfWindows10(tools) : readLocaleOfOldWindows(tools);
    }
    if (tools.system === 'darwin') {
      const output = await runTool(tools, 'defaults', ['read', '-g', 'AppleLanguages']);
      // Strips the list down to its commas: `( "zh-Hant-TW", "en-US" )` becomes
      // `zh-Hant-TW,en-US`. An empty list leaves one empty text, which `find(Boolean)` skips.
      const languages = output.replace(/[()\s"']/g, '').split(',');
      appLog.info(`获取到Mac系统语言列表：${JSON.stringify(languages)}`);
      return languages.find(Boolean);
    }
    // The equals sign keeps `LANGUAGE=` from matching.
    const line = (await runTool(tools, 'locale', [])).split('\n').find((text) => text.startsWith('LANG='));
    // Only quotes and outer spaces go, so `LANG="de_DE.UTF-8"` gives `de_DE.UTF-8` with its
    // encoding. An empty value later counts as not found.
    return line?.slice('LANG='.length).replaceAll('"', '').trim();
  }

  // A failed write is logged and not thrown, so the caller of `setInstallLang` does not learn of
  // it from the promise.
  async function writeLanguage(text: string): Promise<void> {
    try {
      await writeFile(getLanguageFile(), text);
    } catch (error) {
      if (tools.system === 'win32') await writeProtected(getLanguageFile(), text);
      else appLog.error('写入安装语言文件错误, 失败信息：', messageOf(error));
    }
  }

  /** Writes a read-only file: all users may write to it for a moment, and afterwards it is read-only again. */
  async function writeProtected(file: string, text: string): Promise<void> {
    // A command that fails does not stop the steps after it. Without a complaint its failure is
    // not even logged.
    const step = async (complaint: string | undefined, program: string, args: string[]) => {
      const { status, error, stderr } = await tools.run(program, args);
      if (status !== 0 && complaint) appLog.error(complaint + JSON.stringify({ message: error ?? stderr }));
    };
    await step('去除只读属性报错', 'attrib', ['-R', file]);
    await step('临时授予 Everyone 修改权限失败', 'icacls', [file, '/grant', `${EVERYONE}:(M)`, '/C']);
    try {
      // A failure is caught here so that the two steps below still run and the file does not stay
      // open to all users.
      await writeFile(file, text);
    } catch (error) {
      const reason = JSON.stringify({ message: messageOf(error) });
      appLog.error(`写入安装语言文件错误(调整权限后仍失败), 失败信息：${reason}`);
    }
    // Drops the grant made above by going back to inherited permissions. The read-only attribute
    // comes last.
    await step('还原默认继承的 ACL，并恢复只读属性报错', 'icacls', [file, '/reset', '/C']);
    await step(undefined, 'attrib', ['+R', file]);
  }

  return {
    async queryLang(): Promise<string | undefined> {
      const script = `Get-ItemProperty -Path 'HKLM:\\${PRODUCT_KEY}' | ConvertTo-Json`;
      try {
        const args = ['-NoProfile', '-NonInteractive', '-Command', script];
        // A key without `Lang` gives undefined, while a failed command or output that is no JSON
        // gives an empty string.
        return JSON.parse(await runTool(tools, await resolveWindowsPowerShellPath(tools), args)).Lang;
      } catch {
        return '';
      }
    },
    // Returns before the command has ended, so a `queryLang` right after it may still see the old
    // value. `/f` overwrites without a question that nobody could answer.
    modifyLang(language: string): void {
      const value = ['/v', 'Lang', '/t', 'REG_SZ', '/d', String(language), '/f'];
      void tools.run('reg', ['add', `HKEY_LOCAL_MACHINE\\${PRODUCT_KEY}`, ...value]).then(({ status, error }) => {
        if (status !== 0) console.error(error);
      });
    },

    async getSystemLang(): Promise<string> {
      let language = DEFAULT_SYSTEM_LANGUAGE;
      try {
        const found = await readSystemLang();
        if (found) language = found;
        else appLog.info('未找到系统语言');
      } catch (error) {
        appLog.info(`获取语言命令执行报错: ${JSON.stringify(messageOf(error))}`);
      }
      appLog.info('最终拿到的当前系统语言:', language);
      return language;
    },

    async getInstallLang(): Promise<{ code: ShellCode; data: unknown }> {
      try {
        const text = await readFile(getLanguageFile(), 'utf8');
        appLog.info(`读取安装语言文件成功：：：${JSON.stringify(text)}`);
        // Parsing inside the try gives broken text the same answer as a missing file.
        return { code: ShellCode.success, data: parseLoosely(text) };
      } catch (error) {
        appLog.warn('读取安装语言文件错误, 失败信息：', messageOf(error));
        return { code: ShellCode.unreadable, data: null };
      }
    },
    setInstallLang(record: unknown): Promise<void> {
      appLog.info(`修改initialization成功，修改的值是：：${JSON.stringify(record)}`);
      // The text is made at once, so a later change to `record` does not reach a write that is
      // still waiting.
      const text = JSON.stringify(record, null, 2);
      lastWritten = lastWritten.then(() => writeLanguage(text));
      return lastWritten;
    },

    readSysLang(what?: 'all'): PackagedConfig | string[] {
      try {
        const config = EncryptionAndDecryption.getInstance().getDecryptConfig();
        return what === 'all' ? config : (config.app?.supportLang ?? DEFAULT_OFFERED);
      } catch {
        const path = join(getAppRoot(), 'config.json');
        appLog.error(`(单语言):config.json文件读取失败，读取的文件路径是${path}`);
        return DEFAULT_OFFERED;
      }
    },
    async writeSysLang(languages: string[]): Promise<{ code: ShellCode; message: string; path?: string }> {
      const failure = { code: ShellCode.invalidContent, message: '单语言写入失败' };
      // Refused before the configuration is touched, which is why this answer has no `path`.
      if (!Array.isArray(languages) || languages.length === 0) return failure;
      const source = EncryptionAndDecryption.getInstance();
      const path = source.getConfigPath();
      try {
        const config = source.getDecryptConfig();
        // Without this check, a configuration lacking its `app` group would be stored with one
        // that holds nothing but the languages.
        if (!isRecord(config.app)) throw new Error('The configuration could not be read.');
        // Copies keep the other settings: `{ name: 'x', supportLang: ['us'] }` with `['zh']`
        // becomes `{ name: 'x', supportLang: ['zh'] }`.
        await source.replaceConfig({ ...config, app: { ...config.app, supportLang: [...languages] } });
        return { code: ShellCode.success, message: '单语言写入成功', path };
      } catch (error) {
        appLog.error('(单语言)', messageOf(error));
        return { ...failure, path };
      }
    },
  };
}

async function runTool(tools: SystemTools, program: string, args: string[]): Promise<string> {
  const { status, stdout, error } = await tools.run(program, args);
  if (status !== 0) throw new Error(error ?? `${program} ended with ${status}`);
  return stdout;
}

const queryRegistry = (tools: SystemTools, key: string, value: string) =>
  runTool(tools, 'reg', ['query', key, '/v', value]);

/**
 * Takes the first language of the list: `en-US\0zh-CN` gives `en-US`. The separator is a backslash
 * and a zero as printed text. A missing line is an error, whereas an empty list gives undefined.
 */
async function readLanguagesOfWindows10(tools: SystemTools): Promise<string | undefined> {
  const output = await queryRegistry(tools, 'HKCU\\Control Panel\\International\\User Profile', 'Languages');
  const value = /^\s*Languages\s+REG_MULTI_SZ\s+(.*)$/m.exec(output)?.[1]?.trim();
  if (value === undefined) throw new Error('未找到 Languages 键值');
  return value.split('\\0').find(Boolean);
}

/**
 * Here a missing line gives undefined and no error; either way `getSystemLang` ends at its
 * default.
 */
async function readLocaleOfOldWindows(tools: SystemTools): Promise<string | undefined> {
  const output = await queryRegistry(tools, 'HKCU\\Control Panel\\International', 'LocaleName');
  return /^\s*LocaleName\s+REG_SZ\s+(.*)$/m.exec(output)?.[1]?.trim();
}

/** Reads a language file. Some installers write single quotes, which are apostrophes in a sound file. */
function parseLoosely(text: string): unknown {
  // Sound JSON has to be tried first, as replacing quotes would break `{"lang": "it's"}`. Text
  // such as `{'lang': 'zh'}` fails here and is read on the second attempt, whose error goes to the
  // caller.
  try {
    return JSON.parse(text);
  } catch {
    return JSON.parse(text.replaceAll("'", '"'));
  }
}
