import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { decrypt, encrypt, readConfigKey } from './cipher';
import { isDevelopment } from './config';
import { appLog, messageOf } from './log';
import { isRecord, type PackagedConfig } from './packagedConfig';
import { getAppRoot, getResourcesPath } from './packagedPath';
import { writeWhole } from './tool/writeWhole';

/** Finds, deciphers and keeps the packaged configuration. */
export class EncryptionAndDecryption {
  private static instance: EncryptionAndDecryption | undefined;

  /** Why the last reading failed, for the message to the operator. */
  lastFailure: string | undefined;
  private cache: { config: PackagedConfig; timestamp: number } | undefined;

  private constructor() {
    appLog.info('初始化 EncryptionAndDecryption 实例...');
    appLog.info('EncryptionAndDecryption 实例初始化成功');
  }

  static getInstance(): EncryptionAndDecryption {
    EncryptionAndDecryption.instance ??= new EncryptionAndDecryption();
    return EncryptionAndDecryption.instance;
  }

  /** The configuration, as one record that all callers share. Outside development a failure gives an empty one. */
  getDecryptConfig(): PackagedConfig {
    try {
      if (isDevelopment()) return this.decrypt();
      if (this.cache) {
        appLog.info('使用缓存的解密配置，缓存时间:', new Date(this.cache.timestamp).toISOString());
        return this.cache.config;
      }
      appLog.info('缓存无效，开始解密配置...');
      this.cache = { config: this.decrypt(), timestamp: Date.now() };
      appLog.info('获取解密配置成功，已更新缓存');
      return this.cache.config;
    } catch (error) {
      this.lastFailure = messageOf(error);
      appLog.info('获取解密配置失败:', this.lastFailure);
      if (isDevelopment()) throw error;
      return {};
    }
  }

  getConfigPath = () => chooseConfigFile().path;

  /**
   * Writes a new configuration into the file that the present one was read from, and in the same form. Callers get the
   * new record once it is written.
   */
  async replaceConfig(config: PackagedConfig): Promise<void> {
    const { path, isEnciphered } = chooseConfigFile();
    const text = isEnciphered ? this.encryptionContent(JSON.stringify(config)) : JSON.stringify(config, null, 2);
    await writeWhole(path, Buffer.from(text));
    if (this.cache) this.cache = { config, timestamp: Date.now() };
  }

  /** The enciphered text, in the envelope that the file of the configuration has. */
  encryptionContent(text: string): string {
    try {
      if (!text || typeof text !== 'string') throw new Error('加密内容不能为空且必须是字符串');
      const envelope = JSON.stringify({ configData: encrypt(text, readConfigKey(getResourcesPath())) });
      appLog.info('内容加密成功，加密数据长度:', envelope.length);
      return envelope;
    } catch (error) {
      throw new Error(`内容加密失败: ${messageOf(error)}`);
    }
  }

  /** Refuses, since only the build may encipher a configuration. */
  encryption(): never {
    const message = 'Configurations are enciphered by the build, before packaging.';
    appLog.info(message);
    throw new Error(message);
  }

  clearConfigCache(): void {
    appLog.info('清除配置缓存...');
    this.cache = undefined;
    appLog.info('配置缓存已清除');
  }

  /** Reads the configuration anew. The success is logged only when there is one. */
  refreshConfigCache(): PackagedConfig {
    appLog.info('刷新配置缓存...');
    this.clearConfigCache();
    try {
      const config = this.getDecryptConfig();
      if (this.cache || isDevelopment()) appLog.info('配置缓存刷新成功');
      return config;
    } catch (error) {
      appLog.info('配置缓存刷新失败:', messageOf(error));
      throw error;
    }
  }

  getCacheStatus() {
    const cacheAge = this.cache ? Date.now() - this.cache.timestamp : null;
    const status = {
      hasCache: this.cache !== undefined,
      cacheValid: this.cache !== undefined,
      cacheTimestamp: this.cache?.timestamp ?? null,
      cacheAge,
      cacheAgeFormatted: cacheAge === null ? '无缓存' : `${Math.floor(cacheAge / 1000)}秒前`,
    };
    appLog.info('缓存状态:', JSON.stringify(status, null, 2));
    return status;
  }

  destroy(): void {
    if (!EncryptionAndDecryption.instance) {
      appLog.info('EncryptionAndDecryption 实例已经是空，无需销毁');
      return;
    }
    appLog.info('销毁 EncryptionAndDecryption 实例');
    this.clearConfigCache();
    EncryptionAndDecryption.instance = undefined;
    appLog.info('EncryptionAndDecryption 实例销毁完成');
  }

  private decrypt(): PackagedConfig {
    const { path, isEnciphered } = chooseConfigFile();
    if (!existsSync(path)) throw new Error(`配置文件不存在: ${path}`);
    const text = readFileSync(path, 'utf8').trim();
    if (!text) throw new Error('配置文件内容为空');
    if (isEnciphered) return openEnvelope(text);

    const config = parse(text, '配置文件JSON格式错误');
    appLog.info('直接返回未加密配置');
    return config;
  }
}

function chooseConfigFile(): { path: string; isEnciphered: boolean } {
  const plain = join(getAppRoot(), 'config.json');
  const enciphered = join(getResourcesPath(), 'config.json');
  if (isDevelopment()) {
    appLog.info('开发环境配置路径:', plain);
  } else if (existsSync(enciphered)) {
    appLog.info('生产环境配置路径:', enciphered);
    return { path: enciphered, isEnciphered: true };
  } else {
    appLog.info('resources/config.json 不存在，回退到本地 config.json:', plain);
  }
  return { path: plain, isEnciphered: false };
}

function openEnvelope(text: string): PackagedConfig {
  try {
    const { configData } = parse(text, '配置文件JSON格式错误');
    if (!configData || typeof configData !== 'string') throw new Error('配置文件中缺少configData字段');
    const plainText = decrypt(configData, readConfigKey(getResourcesPath()));
    if (!plainText) throw new Error('解密操作失败');
    const config = parse(plainText, '解密后的配置JSON格式错误');
    appLog.info('配置解密成功，配置键数量:', Object.keys(config).length);
    return config;
  } catch (error) {
    throw new Error(`配置解密失败: ${messageOf(error)}`);
  }
}

/** Parses the text of a configuration. JSON that is no record counts as an empty one. */
function parse(text: string, complaint: string): PackagedConfig {
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) ? value : {};
  } catch (error) {
    throw new Error(`${complaint}: ${messageOf(error)}`);
  }
}
