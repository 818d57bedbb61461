/*
 * Shows one light as a row of colour buttons from a fixed list, and sets the colour that is
 * clicked. The pressed button is worked out from the light's record at each render, so the row
 * keeps no choice of its own. A click goes through the hand for that light, which changes the
 * colour and carries over the rest of the record.
 */
import { useHand } from '../../../../kit/form/useHand';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { lightSetting } from './consoleLights';

type Colour = LightRecord['color'];

/** The colours for lights of the desk, which can be told apart in a dark room. */
const LIGHT_COLOURS: readonly (Colour & { labelId: MessageId })[] = [
  { R: 255, G: 255, B: 255, labelId: 'light-colour-white' },
  { R: 255, G: 0, B: 0, labelId: 'light-colour-red' },
  { R: 255, G: 128, B: 0, labelId: 'light-colour-orange' },
  { R: 255, G: 255, B: 0, labelId: 'light-colour-yellow' },
  { R: 0, G: 255, B: 0, labelId: 'light-colour-green' },
  { R: 0, G: 255, B: 255, labelId: 'light-colour-cyan' },
  { R: 0, G: 0, B: 255, labelId: 'light-colour-blue' },
  { R: 255, G: 0, B: 255, labelId: 'light-colour-magenta' },
];

/** The choice of the colour of one light. */
export function LightColourRow({ light, labelId }: { light: LightRecord; labelId: MessageId }) {
  const formatMessage = useFormatMessage();
  const hand = useHand(lightSetting, [light]);
  // The same words stand beside the buttons and name the group for screen readers.
  const label = formatMessage({ id: labelId });
  return (
    <div className="fenn-field-row" data-light-colour={light.index}>
      <span className="fenn-field-label">{label}</span>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own */}
      <span className="light-colours" role="group" aria-label={label}>
        {LIGHT_COLOURS.map(({ R, G, B, labelId: colourId }) => {
          // All three parts must match exactly. A light with 255, 128, 1 is not orange here, and
          // no button is pressed.
          const isChosen = light.color.R === R && light.color.G === G && light.color.B === B;
          // The buttons have no text, so this name is their label as well as their tooltip.
          const name = formatMessage({ id: colourId });
          return (
            <button
              key={colourId}
              type="button"
              aria-label={name}
              title={name}
              aria-pressed={isChosen}
              style={{ backgroundColor: `rgb(${R} ${G} ${B})` }}
              onClick={() => void hand.set((current) => ({ ...current, color: { R, G, B } }))}
            />
          );
        })}
      </span>
    </div>
  );
}
