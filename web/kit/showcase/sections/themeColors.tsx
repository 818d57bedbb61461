/*
 * Paints tiles with the colours of the current theme. The colours come from CSS variables, so the
 * tiles show what the page really has; the theme from the config only supplies the names of the
 * numbered tokens. Six surfaces each carry the four text colours, which puts all 24 pairs side by
 * side.
 */
import { useConfig } from '../../config/providers';
import { buildThemeTokens } from '../../theme/tokens';
import { Shelf, Specimen } from '../Specimen';

const SURFACES = ['canvas', 'panel', 'bar', 'floating', 'field', 'button'];
const TEXTS = ['text', 'text-quiet', 'text-hint', 'text-disabled'];
/**
 * Each name stands for five variables: for 'error' these are `--error`, `--error-soft`,
 * `--error-text`, `--error-fill` and `--on-error`.
 */
const SIGNALS = ['programme', 'preview', 'selected', 'attention', 'accepted', 'error'];

/**
 * Takes the name without dashes: 'panel' gives `var(--panel)`. A background whose variable is not
 * set stays transparent.
 */
const paint = (name: string) => `var(--${name})`;

export default function ThemeColors() {
  const { theme } = useConfig();
  return (
    <>
      <Shelf title="Surfaces and text">
        {SURFACES.map((surface) => (
          <Specimen key={surface} label={`--${surface}`} widthPx={168}>
            <div className="kit-tile" style={{ background: paint(surface) }}>
              {TEXTS.map((text) => (
                <span key={text} style={{ color: paint(text) }}>
                  --{text}
                </span>
              ))}
            </div>
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Colours with a meaning">
        {SIGNALS.map((signal) => (
          <Specimen key={signal} label={`--${signal}`} widthPx={168}>
            <div
              className="kit-tile"
              style={{
                borderColor: paint(signal),
                background: paint(`${signal}-soft`),
                color: paint(`${signal}-text`),
              }}
            >
              -text on -soft
            </div>
            <div
              className="kit-tile"
              style={{ marginTop: 8, border: 0, background: paint(`${signal}-fill`), color: paint(`on-${signal}`) }}
            >
              on- on -fill
            </div>
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Numbered tokens">
        {Object.keys(buildThemeTokens(theme)).map((name) => (
          <Specimen key={name} label={name} widthPx={64}>
            <div className="kit-tile" style={{ background: paint(name) }} />
          </Specimen>
        ))}
      </Shelf>
    </>
  );
}
