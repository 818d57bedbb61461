import { logger } from '../logging/logger';

interface Provider {
  type: 'value';
  value: unknown;
}

/** A container of values by dotted provider key. */
export class IoC {
  private readonly providers = new Map<string, Provider>();

  registerValue(key: string, value: unknown): void {
    this.providers.set(key, { type: 'value', value });
  }

  override(key: string, value: unknown): void {
    this.registerValue(key, value);
  }

  has(key: string): boolean {
    return this.providers.has(key);
  }

  resolve<Value = unknown>(key: string): Value | undefined {
    const provider = this.providers.get(key);
    if (!provider) logger.warn('[IoC] 未找到 provider', { providerKey: key });
    return provider?.value as Value | undefined;
  }

  unregister(key: string): void {
    this.providers.delete(key);
  }

  clear(): void {
    this.providers.clear();
  }
}

/** What the page offers under such keys. */
export const pageProviders = new IoC();
