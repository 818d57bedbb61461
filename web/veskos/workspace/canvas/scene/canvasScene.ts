// The records of what the canvas shows. One that has not changed keeps its identity.

import type { Rectangle } from '../../../../common/geometry/shapes';
import type { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import type { CutoutSettings, KeyColour } from '../../../foundation/types/inputPicture';
import type { LayerBorder, LayerCutFill, LayerShadow, SourceReference } from '../../../foundation/types/layer';
import type { LayerTravel } from '../../../scenes/switching/transitions';
import type { ScreenViewConfig } from '../../../screens/canvas/getScreenViewOptions';
import type { ScreenAudioSource } from '../../../screens/settings/screenAudio';
import type { ColourMatrix } from './colourMatrix';
import type { CanvasText } from './toCanvasTexts';

export type LayerContent =
  | { kind: 'source'; source: SourceReference }
  | { kind: 'colour'; colour: KeyColour }
  /** A screen as a source. `look` is what it shows, unless that would go round in a circle. */
  | { kind: 'screen'; screenId: number; sceneType: RegionFlag; look?: ScreenLook }
  /** A background of live sources. Without a look the device does not have it any more. */
  | { kind: 'live'; look?: ScreenLook }
  | { kind: 'texts'; texts: readonly CanvasText[] }
  /** Nothing but the outline of the layer is drawn. */
  | { kind: 'none' };

export interface ScreenLook {
  bounds: Rectangle;
  layers: CanvasLayers;
}

export interface LayerLabel {
  /** The layer's number, or the short name of its kind. */
  serial: string;
  /** The name of the source. A layer that has no resources has none: the label says that instead. */
  name: string | undefined;
  /** Whether only the beginning of the name is shown, for want of room. */
  isNameShort?: boolean;
  isLocked: boolean;
  isFrozen: boolean;
  /** Whether the source has no signal, so that the wall shows nothing of the layer. */
  isLost: boolean;
  /** Whether the picture cannot be fetched from the gallery now. */
  isPictureMissing?: boolean;
  /** Why the source has no live picture. */
  pictureObstacle?: MessageId;
  /** Whether a backup runs in place of the source. */
  isBackup: boolean;
  hasKeyFrames: boolean;
  isThreeD: boolean;
}

/** Another source, whose brightness is the opacity of a layer. */
export interface CanvasCut extends Pick<LayerCutFill, 'curve' | 'relative'> {
  source: SourceReference;
  /** The part of the source that is used, as for a layer. */
  part: Rectangle;
  isInverse: boolean;
}

/** The titles of a multiviewer window: the kind of its source on the left, and the name on the right. */
export interface UmdTitles {
  left: string;
  right: string;
  colour: string;
  /** Whether the screen that the window shows is black. `isFrozen` says whether it stands still. */
  isBlack: boolean;
  isFrozen: boolean;
}

/** A layer as the canvas draws it. Its rectangles are in device pixels, with the offset of the screen's mosaic. */
export interface CanvasLayer {
  sn: string;
  layerId: number;
  type: LayerTypeBit;
  /** The place among the layers. A higher one lies in front. */
  order: number;
  window: Rectangle;
  /** The part of the window that the mask leaves. */
  unmasked: Rectangle;
  content: LayerContent;
  /** The part of the content that fills the window, from 0 to 1. A flipped one runs backwards. */
  part: Rectangle;
  /** Whether the picture lies on black where it is transparent. */
  isOpaque: boolean;
  /** The opacity, from 0 to 1. */
  opacity: number;
  /** The colour adjustments, if they change anything. */
  colours: ColourMatrix | undefined;
  /** The keying, while it is on. */
  key: CutoutSettings | undefined;
  cut: CanvasCut | undefined;
  border: LayerBorder | undefined;
  shadow: LayerShadow | undefined;
  label: LayerLabel;
  umd?: UmdTitles;
}

/** The layers of a window, from back to front. */
export type CanvasLayers = readonly CanvasLayer[];

export interface CanvasOutput {
  id: string;
  name: string;
  sn: string;
  deviceName: string;
  layout: Rectangle;
  /** The line between the two halves of an output in Split mode, in device pixels. */
  seam: Rectangle | undefined;
  isOverResource: boolean;
  /** Whether the layers of the device are not loaded, so that nobody can tell what the output shows. */
  isUnknown: boolean;
}

export interface CardResources {
  name: string;
  usedCount: number;
  totalCount: number;
  /** The number of main layers, on a device that counts them apart. */
  mainUsedCount?: number;
  /** The capacity of the sources for which the places are meant, such as "4K", where that is known. */
  capacity?: string;
}

/** One scene of one screen, apart from its layers: a drag leaves it as it is. */
export interface ViewWindow {
  guid: string;
  sceneType: RegionFlag;
  name: string;
  /** The area of the screen in device pixels. */
  bounds: Rectangle;
  /** The colour where no layer lies. */
  background: KeyColour;
  /** The place of the window among the others, before zoom and pan and without the gaps. */
  frame: Rectangle;
  row: number;
  column: number;
  outputs: readonly CanvasOutput[];
  options: ScreenViewConfig;
  hasPreview: boolean;
  isActive: boolean;
  isFrozen: boolean;
  isBlack: boolean;
  isPgmEdit: boolean;
  /** Whether PGM EDIT is still on for one device at least, so that a press ends it. */
  isProgrammeOpen: boolean;
  isLocked: boolean;
  /** Why the screen cannot be worked on. */
  busyTips: readonly string[];
  /** Whether no device of the screen takes a command. */
  isVeiled: boolean;
  offlineDevices: readonly string[];
  /** The names of the devices whose layers are not loaded. */
  unknownDevices: readonly string[];
  resources: readonly CardResources[];
  notice: string | undefined;
  /** The sound that is on air, where it is told apart from that of the preview. */
  programmeAudio: (OnDevice<ScreenAudioSource> & { isMuted: boolean }) | undefined;
}

export interface WindowScene {
  window: ViewWindow;
  layers: CanvasLayers;
  /** The backgrounds that are switched off. Nothing of them is drawn, but they can be selected. */
  offBackgrounds: CanvasLayers;
  /** The layers that are fading in over the others. */
  incoming: CanvasLayers | undefined;
  /** The layers that travel during a transition. */
  travels: readonly LayerTravel[] | undefined;
  selected: CanvasLayers;
  /** The selected ones among the texts of the selected layer. */
  selectedTextIds: readonly number[];
}

export type CanvasScene = readonly WindowScene[];

export interface WindowKey {
  guid: string;
  sceneType: RegionFlag;
}

export const isSameWindow = (a: WindowKey, b: WindowKey | undefined) =>
  a.guid === b?.guid && a.sceneType === b.sceneType;
