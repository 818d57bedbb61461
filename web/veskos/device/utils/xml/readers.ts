// The readers of a feature description, which tells what a device can do. This file needs no store and no database, so
// workers can load it too.
import { logger } from '../../../foundation/logging/logger';
import { DeviceXmlReader } from './DeviceXmlReader';
import { findSection, getAllConnectorTypes, type XmlKind } from './kinds';
import { type SlotBrief, SlotXmlReader } from './SlotXmlReader';
import { type SubcardBrief, SubcardXmlReader } from './SubcardXmlReader';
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

  constructor(
    data: ConfigMap | null | undefined,
    /** The device's serial number, for the log. */
    readonly id = '',
  ) {
    this.data = data ?? undefined;
  }

  /** Whether `Support` is on at a path of the feature document, such as "Features.Device.VPU". */
  supports(path: string): boolean {
    return this.feature()?.supports(path) ?? false;
  }

  /** Gives the root of one document by its path, or without a path the whole map. */
  getData(): ConfigMap | null;
  getData(documentPath: string): XmlElement | null | undefined;
  getData(documentPath?: string) {
    if (this.data) return documentPath === undefined ? this.data : this.data[documentPath];
    logger.warn('consume 对象未获取到有关的数据', { id: this.id });
    return null;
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

  slotAll() {
    return this.open('slotAll', DeviceXmlReader);
  }

  cabinet() {
    return this.open('cabinet', SlotXmlReader);
  }

  crosscard() {
    return this.open('crosscard', DeviceXmlReader);
  }

  internalSource() {
    return this.open('internalSource', DeviceXmlReader);
  }

  echovideo() {
    return this.open('echoVideo', DeviceXmlReader);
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

  connectorList(): DeviceXmlReader[] {
    return getAllConnectorTypes(this.data).flatMap((type) => this.connector(type) ?? []);
  }

  /** Lists the connectors that can carry a chosen colour depth. */
  colorDepthsSupportList(): DeviceXmlReader[] {
    return this.connectorList().filter((connector) => connector.supports('ColorDepths'));
  }

  /** Gives the slots, and by model id the cards that fit into them. */
  getBackBoard(): { slots?: SlotBrief[]; subCards?: Record<string, SubcardBrief> } {
    const slots = this.slot()?.brief();
    if (!slots) return {};
    const modelIds = [...new Set(slots.flatMap((slot) => slot.subCards))];
    const subCards = modelIds.flatMap((id) => {
      const card = this.subcard(id);
      return card ? [[id, card.brief()] as const] : [];
    });
    return { slots, subCards: Object.fromEntries(subCards) };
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
    name?: string,
    tellMissing?: () => void,
  ): Section | null {
    const key = `${kind} ${name ?? ''}`;
    if (!this.#sections.has(key)) {
      const section = findSection(this.data, kind, name) ?? undefined;
      this.#sections.set(key, section === undefined ? null : new Reader(section));
      if (section === undefined) tellMissing?.();
    }
    // A key is always opened by the same class.
    return this.#sections.get(key) as Section | null;
  }
}
