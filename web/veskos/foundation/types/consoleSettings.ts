import type { CONSOLE_CLOCK, ETHERNET, LIGHT } from '../../api/contract/records/consoleShapes';
import type { Of } from '../../api/contract/records/shape';
import type { DOCUMENT, PICTURE, PICTURE_POLLING, TIMECODE } from '../../api/contract/records/smartScreenShapes';
import type { SlideEffect } from '../enums/consoleSettings';

export type LightRecord = Of<typeof LIGHT>;
export type EthernetPortSettings = EthernetSettings['infos'][number];
export type EthernetSettings = Of<typeof ETHERNET>;
export type ConsoleDateTime = Of<typeof CONSOLE_CLOCK>;
export type TimecodeRecord = Of<typeof TIMECODE>;
export type StaticPicture = Of<typeof PICTURE>;

export interface SlideshowSetting {
  switchEffect: SlideEffect;
  /** How long a picture is shown, in seconds. */
  switchSpeed: number;
}

export type PicturePolling = Of<typeof PICTURE_POLLING>;
export type SmartFile = Of<typeof DOCUMENT>;

export interface FolderEntry {
  /** The document's full path, with backslashes. */
  filePath: string;
  isDir: boolean;
  size: number;
  /** The time of the last change in milliseconds. */
  updateTime: number;
}
