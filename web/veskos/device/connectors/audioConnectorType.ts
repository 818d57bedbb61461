import type { InterfaceType } from '../../foundation/enums/interface';
import type { Description } from '../utils/xml/readers';

/**
 * Finds the description of how the sound of a connector can be chosen. Gives nothing for a type of connector without
 * that choice.
 */
export const getAudioConnectorType = ({ type }: { type: InterfaceType }, description: Description) =>
  description?.feature()?.find('Audio.AudioInputSourceEdit.ConnectorTypes.ConnectorType', type, 'Type');
