import { CONFIG_ROOT, type XmlKind, xmlKindLocations } from './kinds';
import type { ConfigMap, XmlValue } from './xmlValue';

interface DocumentName {
  sort: XmlKind;
  type: string;
}

const CONNECTOR_DOCUMENT = new RegExp(`^${CONFIG_ROOT}/connector/(\\S+)\\.xml$`);

/**
 * Finds the documents of one feature description. Such a description is a set of XML documents that tell what a device
 * can do.
 */
export class DeviceConfigReader {
  constructor(readonly data?: ConfigMap | null) {}

  getAll(): ConfigMap | undefined {
    return this.data ?? undefined;
  }

  getPath({ sort, type }: DocumentName): string {
    return `${CONFIG_ROOT}/${xmlKindLocations[sort].folder(type)}/${type}.xml`;
  }

  getBy(name: DocumentName): NonNullable<XmlValue> | null {
    const root = this.data?.[this.getPath(name)];
    return (root && xmlKindLocations[name.sort].section(root)) ?? null;
  }

  getAllConnectorTypes(): string[] {
    return Object.keys(this.data ?? {}).flatMap((path) => CONNECTOR_DOCUMENT.exec(path)?.[1] ?? []);
  }
}
