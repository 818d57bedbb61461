/*
 * Checks two pure functions at either end of a question to a plug-in: how an answer of any shape
 * is brought into one form, and which requests are refused before the question is put. No device
 * or plug-in takes part.
 */
import { expect, test } from 'vitest';
import { toAssessResult, validateAssessRequest } from './assessResult';

const answer = (data: unknown) => ({ code: 0, data });
const item = { layerId: 3, state: 2, needResource: false, interfaces: [{ interfaceId: 7 }] };
const group = {
  layerResourceItem: [{ id: 4, state: 1, needResource: true }],
  interfaces: [{ interfaceId: 9 }, { interfaceId: 9 }],
};

// Each row gives a title, the raw answer, then the expected code, overall state, interface ids and
// pairs of layer id and display state. In "a group", the item with state 1 needs resources and so
// shows 2, and interface 9, named twice, is listed once.
test.for([
  ['nothing', null, 1003, 0, [], []],
  ['a failure', { code: 5 }, 5, 0, [], []],
  ['no code', {}, 1003, 0, [], []],
  ['no layer', answer([]), 0, 0, [], []],
  ['one layer', answer([item]), 0, 2, [7], [[3, 3]]],
  [
    'several, of which the gravest counts',
    answer([
      { id: 1, state: 1 },
      { id: 2, state: 3 },
    ]),
    0,
    3,
    [],
    [
      [1, 0],
      [2, 0],
    ],
  ],
  ['a group', answer([group]), 0, 1, [9], [[4, 2]]],
  ['an id in text', answer([{ layerId: '3', id: 3, state: 0 }]), 0, 0, [], [[undefined, 0]]],
  ['a verdict alone', answer({ state: 5 }), 0, 5, [], []],
] as const)('a plug-in that answers with %s', ([, given, code, state, interfaces, layers]) => {
  const { data, ...result } = toAssessResult(given);
  expect([result.code, data.state]).toEqual([code, state]);
  expect(data.interfaces.map(({ interfaceId }) => interfaceId)).toEqual(interfaces);
  expect(data.layers.map((layer) => [layer.layerId, layer.state])).toEqual(layers);
});

test.for([
  [undefined, 'payload required'],
  [{ sn: '', layers: [] }, 'sn required'],
  [{ sn: 'A', layers: {} }, 'layers must be an array'],
] as const)('the request %j is refused', ([request, reason]) => {
  expect(validateAssessRequest(request)).toEqual({ valid: false, reason });
});
