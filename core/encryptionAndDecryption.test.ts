import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { encipherConfig } from '../scripts/encipherConfig';
import { makeFolder, writeFiles } from '../tests/support/isolatedRun';
import { encrypt } from './cipher';
import { EncryptionAndDecryption } from './encryptionAndDecryption';
import { setInstallation } from './packagedPath';

function install(files: Record<string, string>) {
  const resourcesPath = makeFolder(files);
  setInstallation({ isPackaged: true, resourcesPath, appRoot: join(resourcesPath, 'app') });
  EncryptionAndDecryption.getInstance().destroy();
  return { resourcesPath, source: EncryptionAndDecryption.getInstance() };
}

const envelope = (text: string, key: string) => JSON.stringify({ configData: encrypt(text, key) });

test('what the build enciphers is read once, and what the shell enciphers is read after a refresh', () => {
  const { resourcesPath, source } = install({
    'plain.json': '{"app":{"brand":"甲"}}',
    'app/config.json': '{"app":{}}',
  });
  encipherConfig(join(resourcesPath, 'plain.json'), resourcesPath);
  const first = source.getDecryptConfig();
  expect(first).toEqual({ app: { brand: '甲' } });

  writeFiles(resourcesPath, { 'config.json': source.encryptionContent('{"app":{"brand":"乙"}}') });
  expect(source.getDecryptConfig()).toBe(first);
  expect(source.refreshConfigCache()).toEqual({ app: { brand: '乙' } });
});

test.for([
  [' \n', '配置文件内容为空'],
  ['{', '配置解密失败: 配置文件JSON格式错误'],
  ['{"configData":""}', '配置解密失败: 配置文件中缺少configData字段'],
  [envelope('{}', 'another key'), '配置解密失败: 解密操作失败'],
  [envelope('{', 'key'), '配置解密失败: 解密后的配置JSON格式错误'],
] as const)('a damaged file gives an empty record: %#', ([text, reason]) => {
  vi.stubEnv('VESKO_CONFIG_KEY', 'key');
  const { source } = install({ 'config.json': text });
  expect(source.getDecryptConfig()).toEqual({});
  expect(source.lastFailure).toContain(reason);
});

test('in development the plain file is read at every call, and a broken one is an error', () => {
  vi.stubEnv('NODE_ENV', 'development');
  const { resourcesPath, source } = install({ 'config.json': 'unread', 'app/config.json': '{"a":1}' });
  expect(source.getDecryptConfig()).toEqual({ a: 1 });
  writeFiles(resourcesPath, { 'app/config.json': '{' });
  expect(() => source.getDecryptConfig()).toThrow('配置文件JSON格式错误');
});
