/*
 * Reads a plain JSON file and writes its enciphered text as the `configData` of `config.json`.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { encrypt, ensureConfigKey } from '../core/cipher';

/** The build step that puts the enciphered configuration into the resources folder. */
export function encipherConfig(plainFile: string, resourcesPath: string): void {
  const text = readFileSync(plainFile, 'utf8');
  try {
    // The parsed value is dropped: this only stops a broken file before anything is written.
    JSON.parse(text);
  } catch (error) {
    throw new Error(`${plainFile} is not valid JSON: ${(error as Error).message}`);
  }
  mkdirSync(resourcesPath, { recursive: true });
  const configData = encrypt(text, ensureConfigKey(resourcesPath));
  writeFileSync(join(resourcesPath, 'config.json'), JSON.stringify({ configData }));
}
