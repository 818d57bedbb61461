// The readers of a feature description, which tells what a device can do. This file needs no store and no database, so
// workers can load it too.
import { OnOff } from '../../../foundation/enums/screen';
import { logger } from '../../../foundation/logging/logger';
import { DeviceConfigReader } from './DeviceConfigReader';
import { DeviceXmlReader } from './DeviceXmlReader';
import type { XmlKind } from './kinds';
import { type SlotBrief, SlotXmlReader } from './SlotXmlReader';
import { type SubcardBrief, SubcardXmlReader } from './SubcardXmlReader';
import { ConnectorXmlReader, FeatureXmlReader, LayerXmlReader, ScreenXmlReader } from './sectionReaders';
import type { ConfigMap, XmlElement, XmlValue } from './xmlValue';

export type { ConfigMap, XmlElement, XmlValue };
export { DeviceConfigReader, DeviceXmlReader };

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

/**
 * The feature description of one device. Views ask for its sections whenever they are drawn, so each section is opened
 * only once, and a missing one is logged only once.
 */
export class DeviceXmlConsumeReader {
  /** The plain map, for storing and for sending to a worker. */
  readonly data: ConfigMap | undefined;
  readonly #sections = new Map<string, DeviceXmlReader | null>();

  constructor(
    /** The device's serial number. */
    readonly id: string,
    readonly reader: DeviceConfigReader,
  ) {
    this.data = reader.getAll();
  }

  /** Whether `Support` is on at a path of the feature document, such as "Features.Device.VPU". */
  supports(path: string): boolean {
    return this.feature()?.supports(path) ?? false;
  }

  getData(): ConfigMap | null;
  getData(documentPath: string): XmlElement | null | undefined;
  getData(documentPath?: string) {
    if (this.data) return documentPath === undefined ? this.data : this.data[documentPath];
    logger.warn('consume 对象未获取到有关的数据', { id: this.id });
    return null;
  }

  feature() {
    return this.open('feature', 'feature', FeatureXmlReader);
  }

  preset() {
    return this.open('preset_param', 'preset_param', FeatureXmlReader);
  }

  slot() {
    return this.open('slot', 'slot', SlotXmlReader);
  }

  slotAll() {
    return this.open('slotAll', 'slot', DeviceXmlReader);
  }

  cabinet() {
    return this.open('cabinet', 'cabinet', SlotXmlReader);
  }

  crosscard() {
    return this.open('crosscard', 'crosscard', DeviceXmlReader);
  }

  internalSource() {
    return this.open('internalSource', 'internalsource', DeviceXmlReader);
  }

  echovideo() {
    return this.open('echoVideo', 'echovideo', DeviceXmlReader);
  }

  layer(type: TypeName) {
    return this.openTyped('layer', type, (section) => new LayerXmlReader(section));
  }

  screen(type: TypeName) {
    return this.openTyped('screen', type, (section) => new ScreenXmlReader(section));
  }

  connector(type?: TypeName) {
    return this.openTyped('connector', type, (section) => new ConnectorXmlReader(String(type), section));
  }

  subcard(modelId: TypeName) {
    return this.openTyped('subcard', modelId, (section) => new SubcardXmlReader(String(modelId), section));
  }

  connectorList(): ConnectorXmlReader[] {
    return this.reader.getAllConnectorTypes().flatMap((type) => this.connector(type) ?? []);
  }

  colorDepthsSupportList(): ConnectorXmlReader[] {
    return this.connectorList().filter((connector) => connector.colorDepths()?.support === OnOff.on);
  }

  /** Gives the slots, and by model id the cards that fit into them. */
  getBackBoard(): { slots?: SlotBrief[]; subCards?: Record<string, SubcardBrief> } {
    const slots = this.slot()?.brief();
    if (!slots) return {};
    const cards = [...new Set(slots.flatMap((slot) => slot.subCards))].flatMap((id) => this.subcard(id) ?? []);
    return { slots, subCards: Object.fromEntries(cards.map((card) => [card.type, card.brief()])) };
  }

  private open<Section extends DeviceXmlReader>(sort: XmlKind, type: string, Reader: new (data: XmlValue) => Section) {
    return this.once(sort, () => {
      const section = this.reader.getBy({ sort, type });
      return section === null ? null : new Reader(section);
    });
  }

  private openTyped<Section extends DeviceXmlReader>(
    sort: keyof typeof TYPED_KINDS,
    type: TypeName,
    wrap: (section: XmlValue) => Section,
  ) {
    return this.once(`${sort} ${type}`, () => {
      if (EMPTY_TYPE_NAMES.includes(String(type))) {
        logger.warn(`[XML] ${sort}(type) 参数为空，业务侧请检查调用参数来源`);
        return null;
      }
      const { filePrefix, missingText } = TYPED_KINDS[sort];
      const section = this.reader.getBy({ sort, type: filePrefix + type });
      if (section !== null) return wrap(section);
      logger.warn(missingText, { type });
      return null;
    });
  }

  private once<Section extends DeviceXmlReader>(key: string, open: () => Section | null): Section | null {
    if (!this.#sections.has(key)) this.#sections.set(key, open());
    // A key is always opened by the same class.
    return this.#sections.get(key) as Section | null;
  }
}

export const createDescriptionReader = (sn: string, map: ConfigMap | null | undefined) =>
  new DeviceXmlConsumeReader(sn, new DeviceConfigReader(map));
