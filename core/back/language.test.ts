/*
 * Checks the language requests against fake system tools, which answer commands from a script, and
 * against a temporary folder that serves as the installation. `install` builds that folder and
 * resets the shared configuration instance, so it has to run before a test reads or writes files.
 * The last two tests put a folder in the place of the language file to make the first write fail,
 * and let the faked permission command clear the way.
 */
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { createFakeTools } from '../../tests/support/fakeTools';
import { makeFolder } from '../../tests/support/isolatedRun';
import { encrypt } from '../cipher';
import { EncryptionAndDecryption } from '../encryptionAndDecryption';
import { getResourcesPath, setInstallation } from '../packagedPath';
import { createLanguageRequests } from './language';

/**
 * The doubled backslash leaves a backslash and a zero in the text, two characters and not a NUL,
 * and the reader splits the list there.
 */
const WINDOWS_10 = `
HKEY_CURRENT_USER\\Control Panel\\International\\User Profile
    Languages    REG_MULTI_SZ    en-US\\0zh-CN
`;
/**
 * The space after the value falls inside the captured text, so this row fails if the reader stops
 * trimming.
 */
const WINDOWS_7 = '    LocaleName    REG_SZ    zh-TW \r\n';

// The third row has output without a `Languages` line and the last has no scripted command at all.
// Both must end at the default `zh-CN` and not in an error.
test.for([
  ['win32', '10.0.22000', { 'reg query HKCU\\Control Panel\\International\\User Profile': WINDOWS_10 }, 'en-US'],
  ['win32', '6.1.7601', { 'reg query HKCU\\Control Panel\\International /v LocaleName': WINDOWS_7 }, 'zh-TW'],
  ['win32', '10.0.22000', { reg: 'nothing of the kind' }, 'zh-CN'],
  ['darwin', '24.0', { 'defaults read': '(\n    "zh-Hant-TW",\n    "en-US"\n)\n' }, 'zh-Hant-TW'],
  ['linux', '6.1', { locale: 'LANGUAGE=\nLANG="de_DE.UTF-8"\n' }, 'de_DE.UTF-8'],
  ['linux', '6.1', {}, 'zh-CN'],
] as const)('%s %s with %j speaks %s', async ([system, systemRelease, script, language]) => {
  const { tools } = createFakeTools(system, script);
  expect(await createLanguageRequests({ tools, systemRelease }).getSystemLang()).toBe(language);
});

// JSON without `Lang` gives undefined, while output that cannot be parsed gives an empty string.
test.for([
  ['{"Lang":"zh"}', 'zh'],
  ['{"Other":1}', undefined],
  ['no JSON', ''],
] as const)('the registry with %s answers "%s"', async ([output, language]) => {
  const { tools } = createFakeTools('win32', { powershell: output });
  expect(await createLanguageRequests({ tools }).queryLang()).toBe(language);
});

function install(files: Record<string, string>) {
  const resourcesPath = makeFolder(files);
  // The same key encrypts the configuration in the test of `writeSysLang`; with another one it
  // could not be decrypted.
  vi.stubEnv('VESKO_CONFIG_KEY', 'key');
  setInstallation({ isPackaged: true, resourcesPath, appRoot: join(resourcesPath, 'app') });
  // The instance outlives a single test, so one left by an earlier test is dropped before the new
  // folder is read.
  EncryptionAndDecryption.getInstance().destroy();
  const { tools } = createFakeTools('linux');
  return {
    read: (file: string) => readFileSync(join(resourcesPath, file), 'utf8'),
    ...createLanguageRequests({ tools }),
  };
}

// The second row is sound JSON with an apostrophe, which would break if quotes were replaced
// before the first attempt to parse. The third fails both attempts.
test.for([
  [`{'lang': 'zh'}`, 0, { lang: 'zh' }],
  [`{"lang": "it's"}`, 0, { lang: "it's" }],
  ['{', 102, null],
] as const)('the installation language %s is answered with code %i', async ([text, code, data]) => {
  expect(await install({ 'language.json': text }).getInstallLang()).toEqual({ code, data });
});

test('a new list of languages goes into the file that is read, and counts at once', async () => {
  const config = JSON.stringify({ app: { name: 'x', supportLang: ['us'] } });
  // Two files have this name. The one beside the `app` folder holds the encrypted configuration,
  // and the other must stay `{}`.
  const files = { 'config.json': JSON.stringify({ configData: encrypt(config, 'key') }), 'app/config.json': '{}' };
  const { readSysLang, writeSysLang, read } = install(files);
  expect(await writeSysLang([])).toEqual({ code: 103, message: '单语言写入失败' });
  expect(await writeSysLang(['zh'])).toMatchObject({ code: 0, path: expect.stringMatching(/config\.json$/) });
  expect([readSysLang(), read('app/config.json')]).toEqual([['zh'], '{}']);

  // Without the instance the configuration has to come from the file again, which shows that the
  // change was stored and not just remembered.
  EncryptionAndDecryption.getInstance().destroy();
  expect(readSysLang('all')).toEqual({ app: { name: 'x', supportLang: ['zh'] } });
});

test('of two quick choices of the installation language the last one is kept, also in a protected file', async () => {
  const { read } = install({ 'language.json': '{}' });
  const file = join(getResourcesPath(), 'language.json');
  rmSync(file);
  // `writeFile` fails on a folder, which sends the request down the path for protected files.
  mkdirSync(file);
  const { tools } = createFakeTools('win32', { attrib: '', icacls: '' });
  const { setInstallLang } = createLanguageRequests({ tools });
  const run = tools.run;
  let last: Promise<void> | undefined;
  tools.run = (program, args) => {
    // The second choice is made in the middle of the first, before its retry. Without the queue
    // `us` could be written first and then be replaced by `zh`. The check of `last` keeps this
    // from happening twice.
    if (args[1] === '/grant' && !last) {
      rmSync(file, { recursive: true });
      last = setInstallLang({ lang: 'us' });
    }
    return run(program, args);
  };
  await setInstallLang({ lang: 'zh' });
  // The first promise settles before the second choice is written, so both are awaited.
  await last;
  expect(JSON.parse(read('language.json'))).toEqual({ lang: 'us' });
});

test('a protected installation language is written after all on Windows, and is protected again', async () => {
  const { read } = install({ 'language.json': '{}' });
  const file = join(getResourcesPath(), 'language.json');
  // Nobody can write over a folder, not even an administrator.
  rmSync(file);
  mkdirSync(file);
  const { tools, ran } = createFakeTools('win32', { attrib: '', icacls: '' });
  const run = tools.run;
  tools.run = (program, args) => {
    // Removing the folder at the grant step stands for the permission taking effect, so the second
    // write succeeds.
    if (args[1] === '/grant') rmSync(file, { recursive: true });
    return run(program, args);
  };
  await createLanguageRequests({ tools }).setInstallLang({ lang: 'zh' });
  expect(read('language.json')).toBe('{\n  "lang": "zh"\n}');
  // The order matters: the file is opened up before the write, and its permissions are reset
  // before it becomes read-only again.
  expect(ran).toEqual([
    `attrib -R ${file}`,
    `icacls ${file} /grant *S-1-1-0:(M) /C`,
    `icacls ${file} /reset /C`,
    `attrib +R ${file}`,
  ]);
});
