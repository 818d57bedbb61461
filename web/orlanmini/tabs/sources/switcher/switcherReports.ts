// Takes the switcher's reports into the page's data. They are complete: the socket thread has checked them.
import { isRecord } from '../../../../common/isRecord';
import { type ReportedSource, withReportedSource } from '../../../../veskos/device/layerRules/reportedSource';
import {
  changeEach,
  changeNamed,
  dropWhere,
  putItems,
  replaceAll,
} from '../../../../veskos/device/reports/listChanges';
import { mergeReported, type Patch } from '../../../../veskos/device/reports/mergeReported';
import { dropSourceGroups } from '../../../../veskos/device/sources/dropSourceGroups';
import { isWholeInput } from '../../../../veskos/device/sources/sourceKinds';
import { LayerFreezeEvent } from '../../../../veskos/foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../../../veskos/foundation/enums/reportTags';
import { EchoStatus, OnOff } from '../../../../veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { Change } from '../../../../veskos/foundation/stores/change';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { EchoEntry } from '../../../../veskos/foundation/types/echo';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { PageReport } from '../../../../veskos/foundation/types/pageReport';
import type { CropSourceRecord, SourceGroup } from '../../../../veskos/foundation/types/source';
import type { SourceBackupSetting } from '../../../../veskos/foundation/types/sourceBackup';
import { notePictureImport } from './pictureAddress';
import { listBackups, type SectionName } from './readSections';
import type { SwitcherSections } from './switcherStore';

/** What a report can do to the page's data. */
export interface ReportEffects {
  read<Name extends SectionName>(section: Name): SwitcherSections[Name];
  change<Name extends SectionName>(section: Name, change: Change<SwitcherSections[Name]>): void;
  /** Has the section, or the record of the switcher with its cards, read again, because the report does not say enough. */
  reread(section: SectionName | 'device'): void;
  changeDevice(change: Change<DeviceRecord>): void;
  /**
   * Tells that the layers of these screens have taken each other's places, and has them read anew. Without screens,
   * this may be true of all.
   */
  noteExchange(screens?: readonly ScreenName[]): void;
  /** Tells that the ids of these layers go to the next new ones. */
  noteDeletion(layerIds: readonly number[]): void;
}

/** The name of a screen in a report, which is one of these. */
export interface ScreenName {
  screenId?: number;
  guid?: string;
  screenGuid?: string;
}

type LayerEntry = { layerId: number } & Record<string, unknown>;
type InterfaceEntry = { interfaceId: number } & Patch<InterfaceRecord>;
// The type of a body is known by its tag only.
// biome-ignore lint/suspicious/noExplicitAny: each handler states the body that its tag has.
type Handler = (body: any, effects: ReportEffects, report: PageReport) => void;

const entriesOf = <Entry>(body: unknown) => [body].flat().filter(isRecord) as Entry[];

type LayerChange = (layer: LayerRecord, entry: LayerEntry, effects: ReportEffects) => LayerRecord;

const changesLayers =
  (make: LayerChange): Handler =>
  (body, effects) =>
    effects.change('layers', (old) =>
      changeNamed(old, 'layerId', entriesOf<LayerEntry>(body), (layer, entry) => make(layer, entry, effects)),
    );

const patchesLayers = (toPatch: (fields: Record<string, unknown>) => object = (fields) => fields) =>
  changesLayers((layer, { layerId: _, ...fields }) => mergeReported(layer, toPatch(fields) as Patch<LayerRecord>));

const putsSources = changesLayers((layer, { source }, { read }) =>
  withReportedSource(layer, source as ReportedSource, () => ({
    interfaceList: read('interfaces'),
    screenList: read('screens'),
  })),
);

const WITHOUT_NAME = [LayerSourceType.empty, LayerSourceType.solidColorBKG];

/** Takes in the sources of layers. The layers are read again where a source came without its name. */
const setsSources: Handler = (body, effects, report) => {
  putsSources(body, effects, report);
  const changed = new Set(entriesOf<LayerEntry>(body).map(({ layerId }) => layerId));
  const isNameless = ({ layerId, source: { general: shown } }: LayerRecord) =>
    changed.has(layerId) && !shown.sourceName && !WITHOUT_NAME.includes(shown.sourceType);
  if (effects.read('layers').some(isNameless)) effects.reread('layers');
};

const putsLayers: Handler = (body, { change }) =>
  change('layers', (old) => putItems(old, 'layerId', entriesOf<LayerRecord>(body)));

const without = (layers: readonly LayerRecord[], gone: readonly { layerId: number }[]) =>
  dropWhere(layers, (layer) => gone.some(({ layerId }) => layerId === layer.layerId));

const patchesInterfaces: Handler = (body, { read, change, reread }) => {
  const entries = entriesOf<InterfaceEntry>(body);
  const known = new Set(read('interfaces').map(({ interfaceId }) => interfaceId));
  if (entries.some(({ interfaceId }) => !known.has(interfaceId))) reread('interfaces');
  change('interfaces', (old) => {
    const patches = new Map<number, InterfaceEntry[]>();
    for (const entry of entries) patches.set(entry.interfaceId, [...(patches.get(entry.interfaceId) ?? []), entry]);
    const next = old.map((record) =>
      (patches.get(record.interfaceId) ?? []).reduce<InterfaceRecord>(
        (merged, patch) => mergeReported(merged, patch as Patch<InterfaceRecord>),
        record,
      ),
    );
    return next.some((record, at) => record !== old[at]) ? next : old;
  });
};

/** Takes in inputs, and their names also for the layers, which repeat them. */
const renamesInputs: Handler = (body, effects, report) => {
  patchesInterfaces(body, effects, report);
  const names = new Map(
    entriesOf<InterfaceEntry>(body).map(({ interfaceId, general }) => [interfaceId, general?.name]),
  );
  effects.change('layers', (old) =>
    changeEach(old, (layer) => {
      const { sourceId, sourceType } = layer.source.general;
      const sourceName = isWholeInput(sourceType) ? names.get(sourceId) : undefined;
      return mergeReported(layer, { source: { general: { sourceName } } });
    }),
  );
};

const changesCrops =
  <Entry>(
    change: (
      crops: readonly CropSourceRecord[],
      entries: Entry[],
      input: InterfaceRecord,
    ) => readonly CropSourceRecord[],
  ): Handler =>
  (body, effects) =>
    effects.change('interfaces', (old) => {
      const next = old.map((input) => {
        const crops = change(input.crops ?? [], entriesOf<Entry>(body), input);
        return crops === input.crops ? input : { ...input, crops: [...crops] };
      });
      return next.some((input, at) => input !== old[at]) ? next : old;
    });

const putsGroups: Handler = (body, { change }) =>
  change('groups', (old) => putItems(old, 'groupId', entriesOf<SourceGroup>(body)));

const general = patchesLayers((fields) => ({ general: fields }));

const HANDLERS: { readonly [Name in Tag]?: Handler } = {
  [Tag.BLOCK_STATUS_TAG]: ({ status, subStatus = [] }, { changeDevice }) =>
    changeDevice((device) => ({ ...device, status, subStatus })),
  [Tag.deviceBaseInfoTag]: (record: DeviceRecord, { changeDevice }) =>
    changeDevice((device) => mergeReported(device, { ...record, sn: device.sn } as Patch<DeviceRecord>)),
  [Tag.subcardTag](_, { reread }) {
    reread('device');
    reread('description');
    reread('interfaces');
  },
  [Tag.videoEchoLayoutTag]: (list: EchoEntry[], { change }) =>
    change('streams', (old) => replaceAll(old, 'index', list)),
  [Tag.videoEchoStatusTag]: ({ status }: { status: EchoStatus }, { read, change, reread }) => {
    if (status !== EchoStatus.completed) change('streams', (old) => replaceAll(old, 'index', []));
    else if (read('streams').length === 0) reread('streams');
  },
  // Some devices report only the id of a new picture.
  [Tag.pictureImportTag]: ({ pictureId }: { pictureId?: number }, { change, reread }) => {
    if (pictureId !== undefined) notePictureImport(pictureId);
    // An overwritten picture has the same record, but layers that show it are to fetch it again.
    change('pictures', (old) => [...old]);
    reread('pictures');
  },
  [Tag.sourceBackupTag]: ({ sourceBackup }: { sourceBackup: SourceBackupSetting }, { change }) =>
    change('backups', () => listBackups(sourceBackup)),

  [Tag.interfaceTag]: patchesInterfaces,
  [Tag.renameInputSourceTag]: renamesInputs,
  [Tag.interfaceThreeDTag]: (body, { change }) =>
    change('interfaces', (old) =>
      changeNamed(old, 'interfaceId', entriesOf<InterfaceEntry & { threeD: object }>(body), (input, { threeD }) =>
        mergeReported(input, { threeD: input.threeD && { presetSource: threeD } } as Patch<InterfaceRecord>),
      ),
    ),
  [Tag.interfaceCropTag]: changesCrops<CropSourceRecord>((crops, entries, { interfaceId }) =>
    putItems(
      crops,
      'cropId',
      entries.filter(({ cropIdObj }) => cropIdObj.sourceId === interfaceId),
    ),
  ),
  [Tag.interfaceCropDeleteTag]: changesCrops<{ cropId: number }>((crops, gone) =>
    dropWhere(crops, (crop) => gone.some(({ cropId }) => cropId === crop.cropId)),
  ),
  [Tag.sourceGroupCreateTag]: putsGroups,
  [Tag.sourceGroupEditTag]: putsGroups,
  [Tag.sourceGroupDeleteTag]: (body, { change }) =>
    change('groups', (old) => dropSourceGroups(old, entriesOf<SourceGroup>(body))),

  [Tag.screenTakeTag]: ({ screenGuids }: { screenGuids?: string[] }, { noteExchange }) =>
    noteExchange(screenGuids?.map((guid) => ({ guid }))),
  [Tag.vexhubLayerCutTag]: (body, { noteExchange }) => noteExchange(entriesOf<ScreenName>(body)),
  [Tag.screenTemplateTag]: (body, { noteExchange }) => noteExchange(entriesOf<ScreenName>(body)),
  [Tag.presetApplyTag]: ({ list = [] }: { list?: { screenIds?: number[] }[] }, { noteExchange }) =>
    noteExchange(list.flatMap(({ screenIds = [] }) => screenIds.map((screenId) => ({ screenId })))),
  [Tag.scenePlayTag]: (
    {
      deleteLayers,
      createLayers,
      selectScreens,
    }: Record<'deleteLayers' | 'createLayers', LayerRecord[]> & { selectScreens?: ScreenName[] },
    { change, noteExchange },
  ) => {
    noteExchange(selectScreens);
    change('layers', (old) => putItems(without(old, deleteLayers ?? []), 'layerId', createLayers ?? []));
  },

  [Tag.layerListTag]: ({ list }: { list: LayerRecord[] }, { change }) =>
    change('layers', (old) => replaceAll(old, 'layerId', list)),
  [Tag.createLayerTag]: putsLayers,
  [Tag.secondCreateLayerTag]: putsLayers,
  [Tag.deleteLayerTag](body, { change, noteDeletion }) {
    const gone = entriesOf<{ layerId: number }>(body);
    noteDeletion(gone.map(({ layerId }) => layerId));
    change('layers', (old) => without(old, gone));
  },

  [Tag.layerWindowTag]: patchesLayers(),
  [Tag.layerSourceTag]: setsSources,
  [Tag.layerBorderTag]: patchesLayers(),
  [Tag.layerCropTag]: patchesLayers(),
  [Tag.layerMaskTag]: patchesLayers(),
  [Tag.layerOpacityTag]: patchesLayers(),
  [Tag.layerShadowTag]: patchesLayers(),
  [Tag.layerImageQualityTag]: patchesLayers(),
  [Tag.layerAspectRatioTag]: patchesLayers(),
  [Tag.layerLockTag]: patchesLayers(),
  [Tag.layerEnableTag]: patchesLayers(),
  [Tag.selectBkgLayerTag]: patchesLayers(),
  [Tag.layerSerialTag]: patchesLayers(),
  [Tag.renameLayerTag]: patchesLayers(),
  [Tag.layerZOrderTag]: patchesLayers(({ zorder }) => ({ zorder: isRecord(zorder) ? zorder.para : zorder })),
  [Tag.layerScaleModeTag]: patchesLayers(({ mode }) => ({ scale: { mode } })),
  [Tag.layerFlipTag]: general,
  [Tag.layerResourceTag]: general,
  [Tag.layerInterfaceTag]: general,
  // Devices leave out a zero, which lets a layer run again.
  [Tag.layerFreezeEventTag]: patchesLayers(({ eventType }) => ({
    general: { isFreeze: eventType === LayerFreezeEvent.freeze ? OnOff.on : OnOff.off },
  })),
};

/**
 * The sections that a report without a handler of its own may have changed, by the first two bytes of its tag. Topics
 * that do not show on this page, such as the levels of audio, are missing.
 */
const SECTIONS_BY_TOPIC: Readonly<Record<number, SectionName>> = {
  1552: 'interfaces',
  1553: 'interfaces',
  1569: 'interfaces',
  1570: 'interfaces',
  1571: 'groups',
  1808: 'screens',
  1809: 'screens',
  2305: 'pictures',
  2065: 'layers',
  2068: 'layers',
};

/** The reports that change nothing here, such as the selection that the console tells with every click. */
const IGNORED_TAGS: readonly Tag[] = [Tag.screenSelectTag, Tag.pictureProgressTag];

/** Takes in a report of the switcher. */
export function takeInReport(report: PageReport, effects: ReportEffects): void {
  const { tag = 0, protocolData } = report;
  if (IGNORED_TAGS.includes(tag)) return;
  const section = SECTIONS_BY_TOPIC[tag >> 8];
  const handler = HANDLERS[tag as Tag];
  if (handler && (protocolData ?? null) !== null) handler(protocolData, effects, report);
  else if (section) effects.reread(section);
}
