// What others do to the devices. The page learns of it only by reports.
import { createOtherConsole } from '../../support/otherConsole';
import { createLots, listOtherSteps } from '../../support/randomShow';
import { A, B } from '../../support/showBench';
import type { Action, Turn } from '../action';

/** The inputs that the seeded layers and presets show. */
const INPUT_IDS = [1, 2, 3, 4, 5];

/**
 * The desk's keys that are pressed. Those for layers and sources are left out, and so are DEL and SAVE, which would
 * change what the next key means.
 */
const DESK_FUNCTIONS = ['LOAD TO PGM', 'PGM EDIT', 'MATCH PGM', 'SWAP', 'FREEZE', 'BLACK', 'CUT', 'TAKE'];

const otherStep =
  (...names: string[]) =>
  ({ dice, note, simulator }: Turn) => {
    const name = dice.pick(names);
    note(name);
    const lots = createLots(() => dice.between(0, 1));
    listOtherSteps(createOtherConsole(simulator.service), lots)[name]?.();
  };

function rename({ dice, note, simulator: { service } }: Turn): void {
  const { other, device } = createOtherConsole(service);
  const sn = dice.pick([A, B]);
  const what = dice.pick(['Input', 'Screen', 'Preset']);
  const name = `${what} ${dice.whole(0, 99_999)}`;
  note(`${name} on ${sn}`);
  if (what === 'Input') {
    other('PUT interface/general', { sn, body: [{ interfaceId: dice.pick(INPUT_IDS), general: { name } }] });
  } else if (what === 'Screen') {
    other('POST vexhub/screen/normal-update-name', { body: { guid: dice.pick(device(sn).screenList).guid, name } });
  } else {
    const { serial } = dice.pick(device(sn).presetList);
    const body = Object.values(service.state.devices)
      .filter(({ baseInfo }) => baseInfo.projectInfo.identify === device(sn).baseInfo.projectInfo.identify)
      .flatMap(({ baseInfo, presetList }) =>
        presetList
          .filter((one) => one.serial === serial)
          .map(({ guid }) => ({ sn: baseInfo.sn, data: [{ guid, name }] })),
      );
    other('POST vexhub/preset/update-name', { body });
  }
}

/** The actions that are over at once. They can come while the operator's hand is on the mouse. */
export const INTERRUPTIONS: Action[] = [
  {
    kind: 'signal lost or back',
    copies: 3,
    reach: 'edit',
    run({ dice, note, simulator }) {
      const [sn, interfaceId] = [dice.pick([A, B]), dice.pick(INPUT_IDS)];
      const signal = dice.pick(['none', 'unstable', 'good', 'good'] as const);
      note(`${sn}/${interfaceId} ${signal}`);
      simulator.service.cause(sn, 'signal', { interfaceId, signal });
    },
  },
  { kind: 'second console moves', copies: 2, reach: 'edit', run: otherStep('move', 'order', 'source') },
];

export const DEVICE_ACTIONS: Action[] = [
  ...INTERRUPTIONS,
  { kind: 'second console renames', copies: 3, reach: 'edit', run: rename },
  { kind: 'second console adds, deletes', copies: 2, reach: 'edit', run: otherStep('create', 'delete') },
  {
    kind: 'second console switches',
    copies: 3,
    reach: 'air',
    run: otherStep('load', 'cut', 'take', 'freeze', 'black'),
  },
  {
    kind: 'desk key',
    copies: 6,
    reach: 'air',
    run({ dice, note, simulator: { desk } }) {
      const area = dice.pick(['functions', 'functions', 'functions', 'presets', 'presets', 'screens'] as const);
      const keys = desk
        .read()
        .keys[area].filter(({ label = '' }) => (area === 'functions' ? DESK_FUNCTIONS.includes(label) : label));
      const { label, position } = dice.pick(keys);
      note(`${area} ${label}`);
      desk.press(area, position);
    },
  },
];
