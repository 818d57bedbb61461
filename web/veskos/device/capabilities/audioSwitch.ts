import type { ScreenType } from '../../foundation/enums/screen';
import type { Description } from '../utils/xml/readers';

/** Whether the sound of such screens can be switched. */
export const isScreenAudioSupported = (description: Description, type: ScreenType) =>
  description?.screen(type)?.supports('Features.Audio') ?? false;
