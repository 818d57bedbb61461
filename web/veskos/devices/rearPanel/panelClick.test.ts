/*
 * Clicks on fixture connectors and checks which connector, and which kind of settings, the page is
 * told of. Each row of the first table goes through click, which builds a device with one card,
 * runs resolvePanelClickTarget on the first connector and reduces the reported event to its type
 * and interface id. The second table calls isMvrSettingTarget directly, with no device at all.
 */
import { expect, test, vi } from 'vitest';
import { DeviceTreeClickEvent as Click, InterfaceCategory } from '../../foundation/enums/interface';
import { InteractionMode, isMvrSettingTarget, type PanelContext, resolvePanelClickTarget } from './panelClick';

const { Input, Output, Audio } = InterfaceCategory;
const [MAIN, COPY] = [0, 1];
const FIBRE = 65;

interface Fields {
  id: number;
  card?: number;
  type?: number;
  category?: InterfaceCategory;
  workMode?: number;
  copies?: number;
}

/**
 * The id serves as interface id, connector id and group id alike, so a row can name a connector by
 * one number. The card model is written twice because an interface record and a subcard connector
 * keep it in different places.
 */
const connector = ({ id, card = 31040, type = 6, category = Output, workMode = MAIN, copies }: Fields) => ({
  interfaceId: id,
  modelId: card,
  type,
  workMode,
  interfaceIdObj: { slotId: 3, connectorId: id },
  auxiliaryInfo: {
    connectorInfo: {
      type,
      interfaceType: category,
      workMode,
      subCardModelId: card,
      ...(copies !== undefined && { copyInfo: { id: copies } }),
    },
    group: { id, physicalGroupId: 0 },
  },
});

/**
 * The card takes its model from the clicked connector, since the search for the fibre connector
 * compares both slot and model.
 */
function click(clicked: Fields, others: Fields[] = [], groups: unknown[] = []) {
  const connectors = [clicked, ...others].map(connector);
  const card = clicked.card ?? 31040;
  const onClick = vi.fn();
  const event = { stopPropagation: vi.fn(), preventDefault: vi.fn() };
  const context = {
    device: { sn: 'A', modelId: 30006, subcards: [{ slotId: 3, modelId: card, connectors }] },
    description: undefined,
    groups,
    hasPhysicalGroups: false,
    onClick,
  } as unknown as PanelContext;
  resolvePanelClickTarget(connectors[0] as never, context, InteractionMode.click, event);
  expect(event.stopPropagation).toHaveBeenCalledOnce();
  // If nothing was reported, the empty list leaves no event to destructure, so the test fails here
  // with an error.
  const [{ type, payload }] = onClick.mock.lastCall ?? [];
  return [type, payload.interfaceId];
}

/**
 * The slot must be 3, the one that the connector fixture uses.
 */
const PAIR = [{ mainInterfaceId: 2, connectors: [1, 2].map((at) => ({ slot: 3, connector: at })) }];

// Where the search finds no other connector, the clicked one is reported itself: copy 9 does not
// exist, and a card 31045 without fibre has nothing to lead to.
test.each<[string, Parameters<typeof click>, [Click, number]]>([
  ['a plain connector', [{ id: 1 }], [Click.clickInterface, 1]],
  ['sound', [{ id: 1, category: Audio }], [Click.clickAudioSetting, 1]],
  ['a copy', [{ id: 1, workMode: COPY, copies: 2 }, [{ id: 2, category: Input }]], [Click.clickInterface, 2]],
  ['a copy of nothing', [{ id: 1, workMode: COPY, copies: 9 }], [Click.clickInterface, 1]],
  ['a copy of itself', [{ id: 1, workMode: COPY, copies: 1 }], [Click.clickInterface, 1]],
  ['fibre that works in a group', [{ id: 1 }, [{ id: 2 }], PAIR], [Click.clickInterface, 2]],
  [
    'SDI on a card with fibre',
    [{ id: 1, card: 31045 }, [{ id: 2, card: 31045, type: FIBRE }]],
    [Click.clickInterface, 2],
  ],
  ['the same without its fibre', [{ id: 1, card: 31045 }], [Click.clickInterface, 1]],
])('a click on %s finds its settings', (_name, [clicked, others, groups], expected) => {
  expect(click(clicked, others, groups)).toEqual(expected);
});

// The open settings are those of connector 8 in slot 100. The second row differs only in the
// connector, the third only in the model, so each condition fails on its own.
test.each([
  [28944, 8, true],
  [28944, 9, false],
  [30006, 8, false],
])('model %i: connector %i is the one whose multiviewer is set up: %s', (modelId, connectorId, expected) => {
  const event = {
    type: Click.clickMvrSetting,
    payload: { connectors: [{ interfaceIdObj: { slotId: 100, connectorId: 8 } }] },
  };
  expect(isMvrSettingTarget(event, { interfaceIdObj: { slotId: 100, connectorId } }, modelId)).toBe(expected);
});
