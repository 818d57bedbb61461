/*
 * Shows setting sections that work on small stores in memory. `createLamps` ties a store to a
 * setting: `draw` puts edits into the store, and `send` plays a receiver that answers after a
 * pause. `CASES` holds these pairs, `SECTIONS` derives one section from each under the same label,
 * and `Example` joins the section with the current lamps of its store. The draft example has no
 * store: its form collects a size, and Apply only writes it to the report.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { KitButton } from '../../controls/buttonAndCollapse';
import { createSetting } from '../../form/createSetting';
import { SettingSection } from '../../form/SettingSection';
import type { Section } from '../../form/section';
import { type DraftSection, useDraft } from '../../form/useDraft';
import { Shelf, Specimen, useReports } from '../Specimen';

interface Picture {
  enable: number;
  width: number;
  gamma: number;
  delay: number;
  edge: string;
  style: number;
  isSmooth: boolean;
  colour: { R: number; G: number; B: number };
}

interface Lamp {
  /**
   * Equals the position of the lamp in the store's array. `track` depends on this, as it finds a
   * lamp again by using the id as an index.
   */
  id: number;
  picture: Picture;
}

const PICTURE: Picture = {
  enable: 1,
  width: 40,
  gamma: 220,
  delay: 12,
  edge: 'hard',
  style: 2,
  isSmooth: true,
  colour: { R: 30, G: 144, B: 255 },
};

/**
 * Differs from `PICTURE` in every field, so a section over both has no field with a common value.
 */
const OTHER: Picture = {
  enable: 0,
  width: 60,
  gamma: 180,
  delay: 30,
  edge: 'soft',
  style: 1,
  isSmooth: false,
  colour: { R: 255, G: 0, B: 0 },
};

/** A store with a receiver that refuses every width above 80. */
function createLamps(pictures: Picture[]) {
  const lamps = createStore(() => pictures.map((picture, id): Lamp => ({ id, picture })));
  const setting = createSetting<Lamp, Picture, string>({
    read: ({ picture }) => picture,
    nameOf: ({ id }) => String(id),
    receiverOf: () => 'lamps',
    track: ({ id }) => ({ key: id, find: () => lamps.getState()[id] }),
    draw(edits) {
      // Lamps without an edit keep their picture. The final `true` replaces the state: without it
      // zustand would merge the array into a plain object, and the next `map` would fail.
      lamps.setState(
        lamps.getState().map((lamp) => ({
          ...lamp,
          picture: edits.find(({ thing }) => thing.id === lamp.id)?.value ?? lamp.picture,
        })),
        true,
      );
    },
    async send(_receiver, edits) {
      await new Promise((resolve) => setTimeout(resolve, 50));
      // One width above 80 refuses the whole batch. The width slider goes up to 100, so 81 to 100
      // can be chosen and are then refused, while 80 still passes.
      return edits.some(({ value }) => value.width > 80) ? 'too wide' : undefined;
    },
    tellRefusal: (_receiver, refusal) => console.info(refusal),
    readBack: () => undefined,
  });
  return { lamps, setting };
}

const FIELDS: Section<Lamp, Picture>['fields'] = [
  { kind: 'slider', path: 'width', labelId: 'Width', range: () => ({ min: 0, max: 100 }), feature: 'Width' },
  {
    kind: 'slider',
    path: 'gamma',
    labelId: 'Gamma',
    // These are stored numbers, a hundred times the shown ones: 220 is shown as 2.2, and the
    // limits correspond to 0.2 and 5. Rounding on the way back matters, because 2.3 * 100 gives
    // 229.99999999999997 and must be stored as 230.
    range: () => ({ min: 20, max: 500 }),
    unit: { toShown: (stored) => stored / 100, toStored: (shown) => Math.round(shown * 100), step: 0.01 },
  },
  {
    kind: 'number',
    path: 'delay',
    labelId: 'Delay',
    range: () => ({ min: 0, max: 50 }),
    feature: 'Delay',
    unit: { suffix: 'ms' },
  },
  {
    kind: 'select',
    path: 'edge',
    labelId: 'Edge',
    options: () => ['hard', 'soft', 'halo'].map((value) => ({ value, labelId: value })),
  },
  {
    kind: 'buttons',
    path: 'style',
    labelId: 'Style',
    // The stored value is the position in this list, so 2 in `PICTURE` means 'Both' and 1 in
    // `OTHER` means 'Outside'. Another order would change what the stored numbers mean.
    options: () => ['Inside', 'Outside', 'Both'].map((labelId, value) => ({ value, labelId })),
  },
  { kind: 'switch', path: 'isSmooth', labelId: 'Smooth' },
  { kind: 'colour', path: 'colour', labelId: 'Colour' },
];

/** The description of these things, by which widths have the default 20. */
const DESCRIBED = {
  // Ignores which child is asked for, so each feature name leads to the same answers: 20 for
  // 'Value' and undefined for other names.
  child: () => ({
    child: () => undefined,
    number: (name: string) => (name === 'Value' ? 20 : undefined),
    numbers: () => [],
  }),
  number: () => undefined,
  numbers: () => [],
};

/**
 * Each case has a store of its own, so an edit in one leaves the others alone. They can share the
 * `PICTURE` object because `draw` replaces pictures and does not change them in place.
 */
const CASES = {
  'one thing': createLamps([PICTURE]),
  'mixed values': createLamps([PICTURE, OTHER]),
  'switched off': createLamps([{ ...PICTURE, enable: 0 }]),
};

export default function SettingSections() {
  return (
    <>
      <Shelf title="All kinds of field">
        {Object.entries(CASES).map(([label, { lamps, setting }]) => (
          <Specimen key={label} label={label} widthPx={300}>
            <Example lamps={lamps} setting={setting} label={label} />
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Form with Apply">
        <Specimen label="draft" widthPx={300}>
          <DraftExample />
        </Specimen>
      </Shelf>
    </>
  );
}

/**
 * Built once at load, so a section stays the same object through all renders. It must come after
 * `CASES`, `FIELDS` and `DESCRIBED`, which it reads at once; the components read it only when they
 * render.
 */
const SECTIONS = new Map(
  Object.entries(CASES).map(([label, { setting }]): [string, Section<Lamp, Picture>] => [
    label,
    {
      titleId: `Border, ${label}`,
      helpId: 'Draws a line around each lamp.',
      setting,
      switchPath: 'enable',
      fields: FIELDS,
      feature: () => DESCRIBED,
    },
  ]),
);

function Example({ lamps, label }: ReturnType<typeof createLamps> & { label: string }) {
  const things = useStore(lamps);
  const section = SECTIONS.get(label);
  return section && <SettingSection section={section} things={things} />;
}

const SIZE: DraftSection<{ width: number; height: number }> = {
  titleId: 'Size',
  fields: [
    { kind: 'number', path: 'width', labelId: 'Width', range: () => ({ min: 64, max: 4096 }) },
    { kind: 'number', path: 'height', labelId: 'Height', range: () => ({ min: 64, max: 4096 }) },
  ],
};

function DraftExample() {
  const [report, reports] = useReports();
  const draft = useDraft({ width: 1920, height: 1080 }, 'screen', {
    // The limit follows the draft: at the initial width of 1920 the height may reach 1920, and a
    // width of 800 lowers that to 800.
    review: ({ width }) => ({ ranges: { height: { max: width } } }),
    async apply(value) {
      report(`applied ${value.width} × ${value.height}`);
      return true;
    },
  });
  return (
    <SettingSection section={draft.toSection(SIZE)} things={draft.things}>
      <KitButton type="primary" disabled={!draft.isChanged} loading={draft.isApplying} onClick={draft.apply}>
        Apply
      </KitButton>
      {reports}
    </SettingSection>
  );
}
