import { create } from 'zustand';
import type { EchoSwitches } from '../../../../veskos/device/echo/echoChoices';
import { NewestValues, type ReportCause } from '../../../../veskos/device/reports/NewestValues';
import type { DeviceXmlConsumeReader } from '../../../../veskos/device/utils/xml/readers';
import { tagSequence } from '../../../../veskos/foundation/ids/tagSequence';
import { type Change, ChangeJournal } from '../../../../veskos/foundation/stores/ChangeJournal';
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
  /** Rises whenever only the switcher knows what its layers are like, as after a request that has failed. */
  layerDoubtCount: number;
  /** The screens over which a T-bar is fading. Their previews are partly on air. */
  fadingScreens: readonly string[];
}

const NOTHING: SwitcherState = {
  ...{ screens: [], layers: [], interfaces: [], cameras: [], groups: [], backups: [], streams: [] },
  ...{ pictures: [], origins: [] },
  ...{ description: undefined, device: undefined, isVirtual: false, stage: 'loading', readingCount: 0 },
  ...{ screenGuid: undefined, selectedLayerIds: [], exchanges: {}, layerDoubtCount: 0, fadingScreens: [] },
  echoChoices: { projects: {}, devices: {} },
};

/** The state of the switcher that the selected small desk works, while the tab is open. */
export const useSwitcherStore = create<SwitcherState>(() => NOTHING);

const journals: Partial<Record<keyof SwitcherSections, ChangeJournal<never>>> = {};
const newestValues = new Map<keyof SwitcherSections, NewestValues>();

/** Keeps the changes that come while a section is being read. */
export function journalOf<Name extends keyof SwitcherSections>(name: Name): ChangeJournal<SwitcherSections[Name]> {
  journals[name] ??= new ChangeJournal<never>();
  return journals[name] as unknown as ChangeJournal<SwitcherSections[Name]>;
}

/** Knows how new the values of a section are, so that a late report brings no old one back. */
export function newestOf(name: keyof SwitcherSections): NewestValues {
  const newest = newestValues.get(name) ?? new NewestValues();
  newestValues.set(name, newest);
  return newest;
}

/**
 * Changes what was read. Every change goes through here, whether this page draws it ahead or a report tells of it. Such
 * a report comes with its cause, and `ask` has the section read where only the switcher knows what is newer.
 */
export function changeSection<Name extends keyof SwitcherSections>(
  name: Name,
  make: Change<SwitcherSections[Name]>,
  cause?: ReportCause,
  ask?: () => void,
): void {
  const newest = newestOf(name);
  // What a newer request has overtaken is told by the report of that one.
  const askOnce = ask && ((isOpen?: () => boolean) => isOpen ?? ask());
  const change: typeof make = cause ? (old) => newest.takeIn(old, make(old), cause, askOnce) : make;
  const old = useSwitcherStore.getState()[name];
  const next = change(old);
  journalOf(name).note(change);
  if (!cause) newest.noteChange(old, next);
  if (next !== old) useSwitcherStore.setState({ [name]: next });
}

/** Gives the number for a request that carries what `draw` makes of the layers. Its report has the same number. */
export function numberRequest(draw: Change<SwitcherSections['layers']>): number {
  const seq = tagSequence.next();
  changeSection('layers', draw, { tag: 0, seq, by: 'a request' });
  return seq;
}

/**
 * Has the layers read again. A change that has failed may have been carried out all the same, when only its answer got
 * lost.
 */
export const doubtLayers = () =>
  useSwitcherStore.setState(({ layerDoubtCount }) => ({ layerDoubtCount: layerDoubtCount + 1 }));

export function clearSwitcher(): void {
  newestValues.clear();
  useSwitcherStore.setState(NOTHING, true);
}
