import { create } from 'zustand';
import type { EchoSwitches } from '../../../../veskos/device/echo/echoChoices';
import { NewestValues, type ReportCause } from '../../../../veskos/device/reports/NewestValues';
import type { DeviceXmlConsumeReader } from '../../../../veskos/device/utils/xml/readers';
import { tagSequence } from '../../../../veskos/foundation/ids/tagSequence';
import type { Change } from '../../../../veskos/foundation/stores/change';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { EchoEntry } from '../../../../veskos/foundation/types/echo';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { PictureRecord } from '../../../../veskos/foundation/types/picture';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import type { IpCameraInput, SourceGroup } from '../../../../veskos/foundation/types/source';
import type { SourceBackupRecord } from '../../../../veskos/foundation/types/sourceBackup';

/** What is read from the switcher. A record is never changed in place. */
export interface SwitcherSections {
  screens: readonly DeviceScreenInfo[];
  /** The layers of all screens, in preview and programme. */
  layers: readonly LayerRecord[];
  interfaces: readonly InterfaceRecord[];
  cameras: readonly IpCameraInput[];
  /** The operator's own groups of sources. */
  groups: readonly SourceGroup[];
  backups: readonly SourceBackupRecord[];
  /** The preview streams, and where each source is to be seen in them. */
  streams: readonly EchoEntry[];
  /** The pictures of the gallery, which layers can show. */
  pictures: readonly PictureRecord[];
  /** What the switcher can do. Absent until it is read. */
  description: DeviceXmlConsumeReader | undefined;
}

/** What is kept of the switcher: its own record, and the sections. */
export type KeptSections = SwitcherSections & Pick<SwitcherState, 'device'>;
export type KeptName = keyof KeptSections;

/** Another device that shares some of its inputs with the switcher. It alone has their signals and live pictures. */
export interface OriginDevice extends Pick<SwitcherSections, 'interfaces' | 'streams'> {
  device: DeviceRecord;
}

export interface SwitcherState extends SwitcherSections {
  origins: readonly OriginDevice[];
  /** The switcher itself. Absent while there is none, or while it is not on the network. */
  device: DeviceRecord | undefined;
  /** Whether the switcher is a virtual one, which sends no live pictures. */
  isVirtual: boolean;
  /** Where the operator has switched off the live pictures, by project id and by serial number. */
  echoChoices: Readonly<Record<'projects' | 'devices', EchoSwitches>>;
  stage: 'loading' | 'ready' | 'unreadable';
  /** Rises whenever everything was read anew, since reports may have been lost before. */
  readingCount: number;
  /** The screen whose preview is shown. */
  screenGuid: string | undefined;
  /** The selected layers of that preview, in the order in which they were selected. */
  selectedLayerIds: readonly number[];
  /**
   * How often the layers of each screen were exchanged, by its guid, and how often each id of a layer was set free. A
   * take, a cut, a deletion and the load of a preset give the ids of layers to others, so that what the hand holds is no
   * longer what it took.
   */
  exchanges: Readonly<Record<string, number>>;
  /** How often each section came into doubt, as after a request that has failed. Then only the switcher can tell. */
  doubtCounts: Readonly<Partial<Record<KeptName, number>>>;
}

const NOTHING: SwitcherState = {
  screens: [],
  layers: [],
  interfaces: [],
  cameras: [],
  groups: [],
  backups: [],
  streams: [],
  pictures: [],
  origins: [],
  description: undefined,
  device: undefined,
  isVirtual: false,
  stage: 'loading',
  readingCount: 0,
  screenGuid: undefined,
  selectedLayerIds: [],
  exchanges: {},
  doubtCounts: {},
  echoChoices: { projects: {}, devices: {} },
};

/** The state of the switcher that the selected small desk works, while the tab is open. */
export const useSwitcherStore = create<SwitcherState>(() => NOTHING);

const newestValues = new Map<KeptName, NewestValues<never>>();

/** Knows how new the values of a section are, so that nothing late brings an old one back. */
export function newestOf<Name extends KeptName>(name: Name): NewestValues<KeptSections[Name]> {
  const newest =
    newestValues.get(name) ??
    new NewestValues<KeptSections[Name]>({
      read: () => useSwitcherStore.getState()[name],
      write: (value) => {
        if (value !== useSwitcherStore.getState()[name]) useSwitcherStore.setState({ [name]: value });
      },
      // What a newer request has overtaken is told by the report of that one.
      ask: (isOpen) => isOpen ?? doubt(name),
    });
  newestValues.set(name, newest as NewestValues<never>);
  return newest as NewestValues<never> & NewestValues<KeptSections[Name]>;
}

/**
 * Changes what was read. Every change goes through here, whether this page draws it ahead or a report tells of it. Such
 * a report comes with its cause.
 */
export const changeSection = <Name extends KeptName>(
  name: Name,
  make: Change<KeptSections[Name]>,
  cause?: ReportCause,
): void => newestOf(name).change(make, cause);

/** Gives the number for a request that carries what `draw` makes of the layers. Its report has the same number. */
export function numberRequest(draw: Change<SwitcherSections['layers']>): number {
  const seq = tagSequence.next();
  changeSection('layers', draw, { tag: 0, seq, by: 'a request' });
  return seq;
}

/** Has a section read again, since only the switcher can tell what it is like. */
export const doubt = (name: KeptName): void =>
  useSwitcherStore.setState(({ doubtCounts }) => ({
    doubtCounts: { ...doubtCounts, [name]: (doubtCounts[name] ?? 0) + 1 },
  }));

/** Has the layers read again. A change that has failed may have been carried out, when only its answer got lost. */
export const doubtLayers = () => doubt('layers');

export function clearSwitcher(): void {
  newestValues.clear();
  useSwitcherStore.setState(NOTHING, true);
}
