// The readers of a feature description, which tells what a device can do. This file needs no store and no database, so
// workers can load it too.
import { logger } from '../../../foundation/logging/logger';
import { DeviceXmlReader } from './DeviceXmlReader';
import { findSection, type XmlKind } from './kinds';
import { SlotXmlReader } from './SlotXmlReader';
import { SubcardXmlReader } from './SubcardXmlReader';
import type { ConfigMap, XmlElement, XmlValue } from './xmlValue';

export type { ConfigMap, XmlElement, XmlValue };
export { DeviceXmlReader };

/**
 * The description that a rule gets to decide what a device can do. A device whose description is not loaded supports
 * nothing.
 */
export type Description = DeviceXmlConsumeReader | null | undefined;

type TypeName = number | string | null | undefined;

/** The kinds of which each type has a document of its own. */
const TYPED_KINDS = {
  layer: { filePrefix: 'layer_', missingText: '未获取到图层数据' },
  screen: { filePrefix: 'screen_', missingText: '未获取到屏幕数据' },
  connector: { filePrefix: '', missingText: '未获取到接口数据' },
  subcard: { filePrefix: '', missingText: '未获取到子卡数据' },
};

const EMPTY_TYPE_NAMES = ['', 'undefined', 'null'];

type ReaderClass<Section> = new (data: XmlValue) => Section;

/**
 * The feature description of one device. Views ask for its sections whenever they are drawn, so each section is opened
 * only once, and a missing one is logged only once.
 */
export class DeviceXmlConsumeReader {
  /** The plain map, for storing and for sending to a worker. */
  readonly data: ConfigMap | undefined;
  readonly #sections = new Map<string, DeviceXmlReader | null>();

  constructor(data: ConfigMap | null | undefined) {
    this.data = data ?? undefined;
  }

  /** Whether `Support` is on at a path of the feature document, such as "Features.Device.VPU". */
  supports(path: string): boolean {
    return this.feature()?.supports(path) ?? false;
  }

  feature() {
    return this.open('feature', DeviceXmlReader);
  }

  preset() {
    return this.open('preset_param', DeviceXmlReader);
  }

  slot() {
    return this.open('slot', SlotXmlReader);
  }

  echovideo() {
    return this.open('echovideo', DeviceXmlReader);
  }

  layer(type: TypeName) {
    return this.openTyped('layer', type, DeviceXmlReader);
  }

  screen(type: TypeName) {
    return this.openTyped('screen', type, DeviceXmlReader);
  }

  connector(type: TypeName) {
    return this.openTyped('connector', type, DeviceXmlReader);
  }

  subcard(modelId: TypeName) {
    return this.openTyped('subcard', modelId, SubcardXmlReader);
  }

  private openTyped<Section extends DeviceXmlReader>(
    kind: keyof typeof TYPED_KINDS,
    type: TypeName,
    Reader: ReaderClass<Section>,
  ) {
    const { filePrefix, missingText } = TYPED_KINDS[kind];
    const isNamed = !EMPTY_TYPE_NAMES.includes(String(type));
    return this.open(kind, Reader, isNamed ? `${filePrefix}${type}` : '', () => {
      if (isNamed) logger.warn(missingText, { type });
      else logger.warn(`[XML] ${kind}(type) 参数为空，业务侧请检查调用参数来源`);
    });
  }

  private open<Section extends DeviceXmlReader>(
    kind: XmlKind,
    Reader: ReaderClass<Section>,
    name: string = kind,
    tellMissing?: () => void,
  ): Section | null {
    const key = `${kind} ${name}`;
    if (!this.#sections.has(key)) {
      const section = findSection(this.data, kind, name) ?? undefined;
      this.#sections.set(key, section === undefined ? null : new Reader(section));
      if (section === undefined) tellMissing?.();
    }
    // A key is always opened by the same class.
    return this.#sections.get(key) as Section | null;
  }
}
