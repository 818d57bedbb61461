import type { InterfaceType } from '../../foundation/enums/interface';
import type { Description } from '../utils/xml/readers';

/** Nothing where the sound of this kind of connector cannot be chosen. */
export const getAudioConnectorType = ({ type }: { type: InterfaceType }, description: Description) =>
  description?.feature()?.find('Audio.AudioInputSourceEdit.ConnectorTypes.ConnectorType', type, 'Type');
