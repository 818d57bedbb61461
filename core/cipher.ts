// The cipher of the packaged configuration: AES-256-GCM, so that a changed file is noticed as well.
import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const NONCE_BYTES = 12;
const TAG_BYTES = 16;

const keyFile = (resourcesPath: string) => join(resourcesPath, 'config.key');
const toKeyBytes = (key: string) => createHash('sha256').update(key).digest();

/** The key is the setting VESKO_CONFIG_KEY, or else the one that the build made for this installation. */
export function readConfigKey(resourcesPath: string): string {
  return process.env.VESKO_CONFIG_KEY || readFileSync(keyFile(resourcesPath), 'utf8');
}

export function ensureConfigKey(resourcesPath: string): string {
  const file = keyFile(resourcesPath);
  if (!process.env.VESKO_CONFIG_KEY) {
    if (!existsSync(file)) writeFileSync(file, randomBytes(32).toString('base64'));
    // Every user of the machine may start the console, and each start reads the key.
    chmodSync(file, 0o644);
  }
  return readConfigKey(resourcesPath);
}

export function encrypt(text: string, key: string): string {
  const nonce = randomBytes(NONCE_BYTES);
  const cipher = createCipheriv('aes-256-gcm', toKeyBytes(key), nonce);
  const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), body]).toString('base64');
}

/** Gives nothing for a wrong key or a damaged text. */
export function decrypt(cipherText: string, key: string): string | undefined {
  try {
    const bytes = Buffer.from(cipherText, 'base64');
    const decipher = createDecipheriv('aes-256-gcm', toKeyBytes(key), bytes.subarray(0, NONCE_BYTES), {
      authTagLength: TAG_BYTES,
    });
    decipher.setAuthTag(bytes.subarray(NONCE_BYTES, NONCE_BYTES + TAG_BYTES));
    return Buffer.concat([decipher.update(bytes.subarray(NONCE_BYTES + TAG_BYTES)), decipher.final()]).toString('utf8');
  } catch {
    return undefined;
  }
}
