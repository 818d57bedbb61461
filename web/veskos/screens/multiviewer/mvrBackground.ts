import type { FeatureElement } from '../../../kit/form/section';
import { putScreenBackgroundColor } from '../../api/endpoints/screenOutput';
import { section } from '../../device/settings/section';
import { DEFAULT_MVR_BACKGROUND } from '../../foundation/tables/canvasLimits';
import { screenFieldsSetting } from '../model/screenSetting';

const CHANNELS = ['R', 'G', 'B'] as const;

/**
 * Stands in for a description of the colour, which devices do not give. So a reset leads to the console's own default.
 */
const DESCRIPTION: FeatureElement = {
  child: () => DESCRIPTION,
  number: (path) =>
    CHANNELS.map((channel) => (path === `${channel}.Value` ? DEFAULT_MVR_BACKGROUND[channel] : undefined)).find(
      (value) => value !== undefined,
    ),
  numbers: () => [],
};

/** What a multiviewer shows between its windows. It is drawn while the operator picks, and sent once at the end. */
export const mvrBackgroundSection = section({
  titleId: 'background-color',
  setting: screenFieldsSetting(['backgroundColor'], {
    serves: 'device',
    pace: 'end',
    send: (entries, device) =>
      putScreenBackgroundColor(
        entries.map(({ screenId, backgroundColor: { R, G, B } }) => ({ screenId, backgroundColor: { R, G, B } })),
        device,
      ),
  }),
  feature: () => DESCRIPTION,
  fields: [
    {
      kind: 'colour',
      path: 'backgroundColor',
      labelId: 'background-color',
      feature: 'BackgroundColor',
      standIn: ({ backgroundColor }) => backgroundColor ?? DEFAULT_MVR_BACKGROUND,
    },
  ],
});
