/*
 * Compares the XML descriptions that the simulated service sends with the state that its devices
 * hold, so that neither can change without the other. Tests start models of their own, ask for a
 * listing through the same request as the console and read it with the console's own readers. What
 * they find is held against the device's records, or against the functions and constants with
 * which the simulator works out timings, depths and limits. The last two tests turn to the
 * console's own description and to listings that are spoilt on purpose.
 */
import { XMLValidator } from 'fast-xml-parser';
import { describe, expect, test } from 'vitest';
import { startModel } from '../tests/support/modelBench';
import { findSection } from '../web/veskos/device/utils/xml/kinds';
import { parseDeviceConfigFiles } from '../web/veskos/device/utils/xml/parseListing';
import { DeviceXmlConsumeReader, DeviceXmlReader } from '../web/veskos/device/utils/xml/readers';
import { SubcardType } from '../web/veskos/foundation/enums/cards';
import { ColorDepth, DynamicRangeMode } from '../web/veskos/foundation/enums/colour';
import { ConnectorCapacity, LayerTypeBit } from '../web/veskos/foundation/enums/deviceData';
import { PluginState } from '../web/veskos/foundation/enums/plugins';
import { DeviceReportTag } from '../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../web/veskos/foundation/enums/screen';
import { LayerSourceType, PictureType, SourceLinkMode } from '../web/veskos/foundation/enums/source';
import { TimingCheckState } from '../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../web/veskos/foundation/types/interface';
import { estimateBandwidth } from './model/interfaces/bandwidth';
import { FULL_HD } from './model/interfaces/factorySettings';
import { SLOTS_PER_SCREEN } from './model/interfaces/liveBackgrounds';
import { getCategory, isInput, isOutput } from './model/interfaces/lookups';
import { listAllowedDepths } from './model/interfaces/signalColour';
import { toTiming } from './model/interfaces/timings';
import { CARD_RESOURCES } from './model/layers/cardResources';
import { ALIGNMENT, MAX_LOGOS, MAX_PICTURES, PICTURE_SIZES } from './model/pictures/gallery';

const LARGE = 'SIM30006A';
const MACHINE_ROOM = 'SIM30006M';
const PROJECTION_ROOM = 'SIM30006N';
const MATRIX_SWITCHER = 'SIM29974M';
const BOX = 'SIM25116A';
const SMALL = 'SIM29711A';
const FEATURE = 'device/feature.xml';
const FOLLOW_SIGNAL = 255;

type Model = ReturnType<typeof startModel>;

/**
 * The answer depends on `para`: the last test makes a device refuse 1 while it still answers 0
 * with the full listing.
 */
const askListing = ({ send }: Model, sn: string, para = 1) =>
  send('GET node/config-file', { sn, query: { nodeId: 1, para } });

/** Gives a device, and its description as the console reads it. */
function open(sn: string, model = startModel()) {
  // The listing is asked for at once, so a change has to be caused in the model before this call.
  // Without a model of its own to pass in, each call starts a fresh one, and two calls share no
  // state.
  const description = new DeviceXmlConsumeReader(parseDeviceConfigFiles(askListing(model, sn).data));
  return { device: model.device(sn), description };
}

const carriesVideo = (record: InterfaceRecord) => isInput(record) || isOutput(record);

/** The interface at 8 bits, for which the capacities are described, whatever its source sends. */
const withCapacity = (record: InterfaceRecord, capacity: ConnectorCapacity): InterfaceRecord => ({
  ...record,
  colorDepth: { preset: ColorDepth.bit8, actual: ColorDepth.bit8 },
  auxiliaryInfo: { ...record.auxiliaryInfo, connectorInfo: { ...record.auxiliaryInfo.connectorInfo, capacity } },
});

/**
 * `Type` is a bit mask here, as one entry may serve several categories. An entry with 3 fits the
 * categories 1 and 2 but not 4, and one without `Type` counts as 0 and fits none.
 */
const findByMask = (section: DeviceXmlReader | null, path: string, record: InterfaceRecord) =>
  section?.list(`${path}.Interface`).find((entry) => (entry.number('Type') ?? 0) & getCategory(record));

/**
 * One element holds a size with several rates, in hundredths of a hertz, and becomes one timing
 * for each rate: 5994 turns into a `frame` of 59.94. A missing group gives an empty list, which
 * equals the result for a connector that refuses nothing.
 */
const listTimings = (group: DeviceXmlReader | undefined) =>
  (group?.list('ResolutionRatio') ?? []).flatMap((entry) =>
    entry.numbers('Enum').map((rate) => ({
      width: entry.number('Width') ?? 0,
      height: entry.number('Height') ?? 0,
      interlaced: entry.number('Interlaced'),
      frame: rate / 100,
    })),
  );

/** The `Value` of every element below one, in the shape and spelling of the records that the device keeps. */
function readDefaults(element: DeviceXmlReader | undefined): unknown {
  // Only names that hold an object are followed. Plain numbers and texts of the element itself are
  // no defaults, and stay out of the result.
  const names = Object.keys(element?.data ?? {}).filter((name) => typeof element?.getData(name) === 'object');
  // "Opacity" becomes "opacity", but a name that is just R, G or B keeps its capital, as the
  // colours in the records do.
  const toField = (name: string) => name.replace(/^(?![RGB]$)./, (letter) => letter.toLowerCase());
  // A `Value` ends the descent, even when it is 0. An element without one becomes an object of its
  // children, and a missing element becomes an empty object.
  return (
    element?.number('Value') ??
    Object.fromEntries(names.map((name) => [toField(name), readDefaults(element?.child(name))]))
  );
}

test.each([LARGE, MACHINE_ROOM, PROJECTION_ROOM, MATRIX_SWITCHER, BOX, SMALL])(
  'the listing of %s is well-formed, with all its parts put in',
  (sn) => {
    const listing = askListing(startModel(), sn).data;
    // The validator gives true or an object that describes the error, never false, so the result
    // has to be compared with true itself.
    expect(XMLValidator.validate(listing)).toBe(true);
    // An include that was not replaced is still well-formed XML, so the check above would let it
    // pass. Replacement takes only the exact spelling `<Include Part="name"/>`, and one with
    // another space in it would stay in the text.
    expect(listing).not.toContain('<Include');
    expect(open(sn).description.feature()?.number('ModuleId')).toBe(open(sn).device.baseInfo.modelId);
  },
);

describe.each([LARGE, MACHINE_ROOM, PROJECTION_ROOM, BOX])('the description of %s', (sn) => {
  test('has the slots, cards, connectors and net ports of the device', () => {
    const { device, description } = open(sn);
    const slots = description
      .slot()
      ?.brief()
      .map(({ index }) => index);
    expect(slots).toEqual(device.subcardList.map(({ slotId }) => slotId));

    const listOf = (modelId: number, path: string) => description.subcard(modelId)?.list(path) ?? [];
    // Cards are looked up by model, so two slots with the same card read the same connectors. The
    // slot number therefore has to come from the device.
    const described = device.subcardList.flatMap(({ slotId, modelId }) =>
      listOf(modelId, 'Connectors.Connector').map((connector) => [
        slotId,
        ...['Position', 'Type', 'InterfaceType'].map((name) => connector.number(name)),
      ]),
    );
    // A linked interface has no connector of its own in the description. The rows are compared in
    // order, so the interfaces of the device must follow its slots and the connectors of each
    // card.
    const own = device.interfaceList.filter(({ linkInfo }) => linkInfo?.isLink !== SourceLinkMode.link);
    expect(described).toEqual(
      own.map((record) => [record.slotId, record.interfaceIdObj.connectorId, record.type, getCategory(record)]),
    );
    // Comparing the leftovers with an empty list makes a failure show the records whose type has
    // no description.
    expect(device.interfaceList.filter(({ type }) => !description.connector(type))).toEqual([]);
    // Each card model counts once here, as the list of net ports does not repeat them for a second
    // card of the same model.
    const models = [...new Set(device.subcardList.map(({ modelId }) => modelId))];
    const netPorts = models.flatMap((modelId) => listOf(modelId, 'NetConnectors.Connector'));
    expect(netPorts.map((port) => port.number('Index'))).toEqual(
      device.netPortList.map(({ netportIndex }) => netportIndex),
    );
    expect(description.data?.['deviceconfig/device/silkscreen.xml']).toMatchObject({
      Device: { Keys: { Key: described.map((entry) => ({ Slot: entry?.[0], Connector: entry?.[1] })) } },
    });
  });

  test('allows every layer of the show, and describes every type of layer that it allows', () => {
    const { device, description } = open(sn);
    for (const { screenId, type } of device.screenList) {
      const screen = description.screen(type);
      const mode = screen?.find('DeviceModes.DeviceMode', device.baseInfo.mode?.workMode);
      const layerTypes = mode?.numbers('LayerTypes.LayerType') ?? [];
      // A layer may be without a source although the screen does not list that type, so it is
      // added by hand.
      const sourceTypes = [LayerSourceType.empty, ...(screen?.numbers('SourceList.Enum') ?? [])];
      for (const layer of device.layerList.filter(({ layerIdObj }) => layerIdObj.attachScreenId === screenId)) {
        expect(layerTypes).toContain(layer.layerIdObj.type);
        expect(sourceTypes).toContain(layer.source.general.sourceType);
      }
      // This is the other direction: a type that the mode allows must be described even if no
      // layer of the show uses it.
      expect(layerTypes.filter((layerType) => !description.layer(layerType))).toEqual([]);
    }
  });

  test('offers the timings that each connector carries at each capacity, and disables the others', () => {
    const { device, description } = open(sn);
    const groups = description.connector('resolutionratio')?.list() ?? [];
    expect(groups).toHaveLength(3);
    for (const record of device.interfaceList.filter(carriesVideo)) {
      const limits = description
        .subcard(record.modelId)
        ?.find('Connectors.DeviceMode', device.baseInfo.mode?.workMode)
        ?.find('Timing.Connector', record.type, 'Type')
        ?.find('Interface', getCategory(record), 'Type');
      for (const capacity of [ConnectorCapacity.SL, ConnectorCapacity.DL, ConnectorCapacity._4k]) {
        // The groups build on each other: a capacity with the value 1 may use the timings of the
        // first two groups, and one with the value 2 those of all three. What the simulator's own
        // estimate turns down among them, by its state or by too much bandwidth, must be exactly
        // what the description disables, in the same order.
        const refused = groups
          .slice(0, capacity + 1)
          .flatMap(listTimings)
          .filter((wish) => {
            const estimate = estimateBandwidth(withCapacity(record, capacity), 'frame', { timing: toTiming(wish) });
            return estimate.state !== TimingCheckState.standard || estimate.currentBandwidth > estimate.maxBandwidth;
          });
        expect(listTimings(limits?.find('CapacityMode', capacity)?.child('ResolutionRatios.Disables'))).toEqual(
          refused,
        );
      }
    }
  });

  test('gives each connector the colour depths and the ranges that the device takes', () => {
    const { device, description } = open(sn);
    for (const record of device.interfaceList.filter(carriesVideo)) {
      const connector = description.connector(record.type);
      const onCard = description
        .subcard(record.modelId)
        ?.find('Connectors.DeviceMode', device.baseInfo.mode?.workMode)
        ?.find('Capacitys.Capacity', record.auxiliaryInfo.connectorInfo.capacity)
        ?.find('Connector', record.type, 'Type');
      // Inputs offer one choice more than outputs, and it stands last. The connector and the card
      // both carry this list, and the two must agree.
      const depths = [...listAllowedDepths(record, DynamicRangeMode.SDR), ...(isInput(record) ? [FOLLOW_SIGNAL] : [])];
      expect(findByMask(connector, 'ColorDepths', record)?.numbers('ColorDepth.Enum')).toEqual(depths);
      expect(onCard?.numbers('ColorDepth.Enum')).toEqual(depths);

      // A picture so small and slow is far from the limit of the bandwidth.
      const timing = toTiming({ ...FULL_HD, height: 64, frame: 24 });
      // Rates are described in hundredths, hence the scale of 100 for `frame`. Only the minimum is
      // rounded: a lowest rate of 23.976 would become 2397.6 and then 2398, while the maximum must
      // come out exact.
      const getRange = (field: string, scale = 1) => {
        const { tagValueMin, tagValueMax } = estimateBandwidth(withCapacity(record, ConnectorCapacity._4k), field, {
          timing,
        });
        return { Min: Math.round(tagValueMin * scale), Max: tagValueMax * scale };
      };
      expect(
        findByMask(connector, 'CapacityMode', record)?.getData('CapacityMode[2].ResolutionRatios.ResolutionRatio'),
      ).toEqual({
        Width: getRange('width'),
        Height: getRange('height'),
        RefreshRate: getRange('frame', 100),
      });
    }
  });

  test('has the limits of the gallery', () => {
    const pictures = open(sn).description.feature()?.list('Pictures.Picture') ?? [];
    const supported = pictures.filter((picture) => picture.supports());
    // With no supported picture the loop below would check nothing, so at least the logo has to be
    // there.
    expect(supported.map((picture) => picture.number('type'))).toContain(PictureType.LOGO);
    for (const picture of supported) {
      const type = picture.number('type') as PictureType;
      const isLogo = type === PictureType.LOGO;
      const { width, height } = PICTURE_SIZES[type];
      expect(picture.data).toMatchObject({
        Width: { Min: width.min, Max: width.max },
        Height: { Min: height.min, Max: height.max },
        PicTotalCountLimit: { Max: isLogo ? MAX_LOGOS : MAX_PICTURES },
        Storages: { Alignment: { Width: { Value: ALIGNMENT.width } } },
      });
    }
  });

  test('has the defaults that a new layer starts with', () => {
    const { device, description } = open(sn);
    const defaults = (path: string) => readDefaults(description.layer(LayerTypeBit.normal)?.child(path));
    // The first layer stands for a new one. Fields of the layer that the description leaves out
    // are ignored, so only the described defaults have to agree.
    expect(device.layerList[0]).toMatchObject({
      imageQuality: defaults('ImageQuality'),
      opacity: defaults('Opacity'),
      cutout: defaults('CutoutGeneral'),
      shadow: defaults('Shadow'),
      keyFrame: defaults('KeyFrame'),
      border: { size: defaults('Borders.Border[0].Size') },
    });
    // An empty object would match any shadow in the comparison above. This makes sure that values
    // were really read, that R kept its capital and that a 0 was not lost.
    expect(defaults('Shadow')).toMatchObject({ color: { R: 0 } });
  });

  test('claims only what the device has', () => {
    const { device, description } = open(sn);
    const hasBackgrounds = device.layerList.some(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.bkg);
    expect(description.supports('DefaultLayers')).toBe(hasBackgrounds);
    expect(description.supports('Features.Layer.Still')).toBe(hasBackgrounds);
    expect(description.supports('Features.ThirdPlugins')).toBe(device.plugin.status !== PluginState.unSupport);
    // The presence of the key decides here, whatever its value is.
    expect(description.supports('Features.Device.TopologyRouteMode')).toBe('senderCapacityInfo' in device.baseInfo);
    expect(description.feature()?.number('Features.Layer.TemplateFixedInputCount.Value')).toBe(
      device.maxLayersPerScreen,
    );
  });
});

test.for([LARGE, BOX])('every card of %s tells its resources, with the layer limit of now', (sn) => {
  const model = startModel();
  // The limit has to change before the description is read. The 7 then has to turn up as the first
  // of the counts below.
  model.cause(sn, 'layerLimit', { count: 7 });
  const { device, description } = open(sn, model);
  const { units, mainLayers, cutLayers } = CARD_RESOURCES;
  for (const { modelId, cardType } of device.subcardList) {
    const resource = description.subcard(modelId)?.child('Resource');
    expect(resource?.data, `card ${modelId}`).toBeTypeOf('object');
    // Input and main cards need only have the element; the counts are compared for the other
    // cards.
    if ([SubcardType.Input, SubcardType.Main].includes(cardType)) continue;
    const maxima = resource?.child('MaxCount.DeviceModes.DeviceMode.LayerMode');
    const counts = maxima?.list('LayerTypeCounts.LayerCount').map((entry) => entry.number('Count'));
    expect(resource?.number('Summary.DeviceModes.DeviceMode.LayerMode.Scene.Unit.Count')).toBe(units);
    expect(maxima?.number('MainLayerTypeCounts.LayerCount.Count')).toBe(mainLayers);
    expect(counts).toEqual([7, cutLayers]);
  }
});

test('a normal screen has as many places for live backgrounds as the device keeps', () => {
  const screen = open(LARGE).description.screen(ScreenType.normal);
  expect(screen?.number('Features.LiveBKG.MaxCount')).toBe(SLOTS_PER_SCREEN);
});

test("the console's own description has the lights and addresses that the console starts with", () => {
  const { send, service } = startModel();
  const map = parseDeviceConfigFiles(send('GET vexhub/feature-description').data);
  // Within this test the name hides the outer `open`, and picks one section of the console's
  // description instead of a device.
  const open = (kind: 'light' | 'network') => new DeviceXmlReader(findSection(map, kind));

  const lights = open('light')
    .list('Light')
    .flatMap((kind) =>
      kind.list('LightOne').map((light) => ({
        lightType: kind.number('LightType'),
        index: light.number('Index'),
        position: light.number('Position'),
        ...(readDefaults(light) as object),
      })),
    );
  // The description gives no `mode` for a light, so it is taken out of the records before they are
  // compared.
  expect(lights).toEqual(service.state.lights.map(({ mode: _, ...light }) => light));
  expect(open('network').getData('Network')).toEqual(
    service.state.consoleSystem.ethernet.infos.map(({ ip, netmask, gateway }) => ({
      DefaultIp: ip,
      DefaultNetMask: netmask,
      DefaultGateway: gateway,
    })),
  );
});

test('the description of one device goes wrong in each way, and gets well again', () => {
  const model = startModel();
  const listPaths = () => Object.keys(open(LARGE, model).description.data ?? {});
  // The sound listing and its paths have to be taken before the first fault, as everything below
  // is measured against them.
  const sound = askListing(model, LARGE).data;
  const allPaths = listPaths();

  model.cause(LARGE, 'description', { refusesPara1: true });
  expect(askListing(model, LARGE).code).not.toBe(0);
  expect(askListing(model, LARGE, 0).data).toBe(sound);
  expect(askListing(model, 'SIM30006B').data).toBe(sound);

  // Each cause replaces the one before: `para` 1, refused a moment ago, is answered again here.
  model.cause(LARGE, 'description', { only: FEATURE });
  expect(listPaths()).toEqual([`deviceconfig/${FEATURE}`]);

  // A null takes the document out of the listing, whereas a text, as in the next steps, takes its
  // place even if it is broken XML.
  model.cause(LARGE, 'description', { documents: { [FEATURE]: null } });
  expect(listPaths()).toEqual(allPaths.filter((path) => !path.endsWith(FEATURE)));

  model.cause(LARGE, 'description', { documents: { [FEATURE]: '<Vexhub><Device' } });
  expect(XMLValidator.validate(askListing(model, LARGE).data)).not.toBe(true);

  const documents = { [FEATURE]: '<Vexhub><Device><SourceBackup Support="0"/></Device></Vexhub>' };
  // A new version is reported with the device's base information, alongside the changed document.
  const reports = model.cause(LARGE, 'description', { documents, version: 'V2.0.0' });
  expect(reports).toMatchObject([{ tag: DeviceReportTag.deviceBaseInfoTag, body: { version: 'V2.0.0' } }]);
  expect(open(LARGE, model).description.supports('SourceBackup')).toBe(false);

  // Empty settings undo all of the above, and the listing is the same text as at the start.
  model.cause(LARGE, 'description', {});
  expect(askListing(model, LARGE).data).toBe(sound);
});
