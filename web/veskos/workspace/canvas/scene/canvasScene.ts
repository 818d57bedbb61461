// What the canvas shows, as plain records. One that has not changed keeps its identity.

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
  /** A screen as a source. The builder fills in what it shows, unless that would go round in a circle. */
  | { kind: 'screen'; screenId: number; sceneType: RegionFlag; look?: ScreenLook }
  /** A background of live sources. Without a look the device has it no longer. */
  | { kind: 'live'; look?: ScreenLook }
  | { kind: 'texts'; texts: readonly CanvasText[] }
  /** Only its outline is drawn. */
  | { kind: 'none' };

export interface ScreenLook {
  bounds: Rectangle;
  layers: CanvasLayers;
}

export interface LayerLabel {
  /** The layer's number, or the short name of its kind. */
  serial: string;
  /** Nothing for a layer that has no resources: the label says that instead. */
  name: string | undefined;
  isLocked: boolean;
  isFrozen: boolean;
  /** Its source has no signal, so the wall shows nothing of it. */
  isLost: boolean;
  /** Its picture cannot be fetched from the gallery now. */
  isPictureMissing?: boolean;
  /** Why its source has no live picture. */
  pictureObstacle?: MessageId;
  /** A backup runs in place of its source. */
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
  /** The screen that it shows is black, or stands still. */
  isBlack: boolean;
  isFrozen: boolean;
}

/** Its rectangles are in device pixels, with the offset of the screen's mosaic. */
export interface CanvasLayer {
  sn: string;
  layerId: number;
  type: LayerTypeBit;
  /** A higher one lies in front. */
  order: number;
  window: Rectangle;
  /** What the mask leaves of the window. */
  unmasked: Rectangle;
  content: LayerContent;
  /** The part of the content that fills the window, from 0 to 1. A flipped one runs backwards. */
  part: Rectangle;
  /** Its picture lies on black where it is transparent. */
  isOpaque: boolean;
  /** From 0 to 1. */
  opacity: number;
  /** Its colour adjustments, if they change anything. */
  colours: ColourMatrix | undefined;
  /** Its keying, while that is on. */
  key: CutoutSettings | undefined;
  cut: CanvasCut | undefined;
  border: LayerBorder | undefined;
  shadow: LayerShadow | undefined;
  label: LayerLabel;
  umd?: UmdTitles;
}

/** From back to front. */
export type CanvasLayers = readonly CanvasLayer[];

export interface CanvasOutput {
  id: string;
  name: string;
  sn: string;
  deviceName: string;
  layout: Rectangle;
  /** It carries two halves of a picture. */
  showLine: boolean;
  isOverResource: boolean;
  /** The layers of its device are not loaded, so nobody can tell what it shows. */
  isUnknown: boolean;
}

export interface CardResources {
  name: string;
  usedCount: number;
  totalCount: number;
  /** Only of a device that counts its main layers apart. */
  mainUsedCount?: number;
  /** For sources of which capacity the places are meant, such as "4K", where that is known. */
  capacity?: string;
}

/** One scene of one screen, apart from its layers: a drag leaves it as it is. */
export interface ViewWindow {
  guid: string;
  sceneType: RegionFlag;
  name: string;
  /** The screen in device pixels. */
  bounds: Rectangle;
  /** What it shows where no layer lies. */
  background: KeyColour;
  /** Its place among the others, before zoom and pan and without the gaps. */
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
  isLocked: boolean;
  /** Why the screen cannot be worked on. */
  busyTips: readonly string[];
  offlineDevices: readonly string[];
  /** The names of the devices whose layers are not loaded. */
  unknownDevices: readonly string[];
  resources: readonly CardResources[];
  notice: string | undefined;
  /** What is heard on air, where that is told apart from the sound of the preview. */
  programmeAudio: (OnDevice<ScreenAudioSource> & { isMuted: boolean }) | undefined;
}

export interface WindowScene {
  window: ViewWindow;
  layers: CanvasLayers;
  /** The backgrounds that are switched off. Nothing of them is drawn, but they can be selected. */
  offBackgrounds: CanvasLayers;
  /** What is fading in over them. */
  incoming: CanvasLayers | undefined;
  /** The layers that travel meanwhile. */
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
