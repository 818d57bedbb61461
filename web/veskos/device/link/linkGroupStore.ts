import { create } from 'zustand';
import { LinkMode } from '../../foundation/enums/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LinkGroup } from './linkGroups';

export interface LinkGroupSelection {
  linkInfo: { linkId: string; mode: LinkMode };
  /** The serial numbers of the members. */
  deviceSNList: readonly string[];
}

/** The inputs that a member can share or shares already. */
export interface LinkSourceEntry {
  sn: string;
  inputs: readonly InterfaceRecord[];
}

interface LinkGroupState {
  linkGroup: readonly LinkGroup[];
  selectedLinkInfo: LinkGroupSelection;
  /** The ids of the inputs that are ticked, by the serial number of their device. */
  selectedLinkSource: Readonly<Record<string, readonly number[]>>;
  sourceListGroup: readonly LinkSourceEntry[];
  setLinkGroup(groups: readonly LinkGroup[]): void;
  setSelectedLinkInfo(info: LinkGroupSelection): void;
  setSelectedLinkSource(source: LinkGroupState['selectedLinkSource']): void;
  setSourceListGroup(list: readonly LinkSourceEntry[]): void;
  /** Sets the inputs of a device. They replace its old entry, or come last. */
  updateSourceListGroup(entry: LinkSourceEntry): void;
}

export const NO_LINK_GROUP: LinkGroupSelection = {
  linkInfo: { linkId: '', mode: LinkMode.nonLink },
  deviceSNList: [],
};

/** What the page of the Link groups shows, and what is chosen on it. @owner view */
export const useLinkGroupStore = create<LinkGroupState>((set, get) => ({
  linkGroup: [],
  selectedLinkInfo: NO_LINK_GROUP,
  selectedLinkSource: {},
  sourceListGroup: [],
  setLinkGroup: (linkGroup) => set({ linkGroup }),
  setSelectedLinkInfo: (selectedLinkInfo) => set({ selectedLinkInfo }),
  setSelectedLinkSource: (selectedLinkSource) => set({ selectedLinkSource }),
  setSourceListGroup: (sourceListGroup) => set({ sourceListGroup }),
  updateSourceListGroup(entry) {
    const list = get().sourceListGroup;
    const isKnown = list.some(({ sn }) => sn === entry.sn);
    set({ sourceListGroup: isKnown ? list.map((old) => (old.sn === entry.sn ? entry : old)) : [...list, entry] });
  },
}));
