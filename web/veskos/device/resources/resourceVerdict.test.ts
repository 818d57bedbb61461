import { describe, expect, it } from 'vitest';
import { failedReply } from '../../api/client/serviceReply';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { LayerResourceState } from '../../foundation/enums/source';
import { getLayerResourceState, parseResourceAssessReply } from './resourceVerdict';

describe('an assessment', () => {
  const { notOver, isResourceOver } = LayerResourceState;

  it.each([
    [[{ state: 1 }, { state: 3 }], LayerResourceState.isMainResourceOver],
    [[{ state: 4 }, { state: 2 }], LayerResourceState.isNumberOver],
    [
      [{ layerResourceItem: [{ state: 7 }] }, { layerResourceItem: [{ state: 5 }] }],
      LayerResourceState.isCutResourceOver,
    ],
    [{ state: 1 }, isResourceOver],
    [[], notOver],
  ])('of %j has the state %i', (items, state) => {
    expect(getLayerResourceState(items)).toBe(state);
  });

  it('names the outputs that lack resources', () => {
    const layers = [
      { state: 0, interfaces: [{ interfaceId: 2 }] },
      { state: 1, interfaces: [{ interfaceId: 4 }, { interfaceId: 6 }] },
    ];
    const verdict = parseResourceAssessReply({ code: 0, message: '', data: layers });
    expect(verdict).toEqual({ resourceStatus: isResourceOver, output: [4, 6] });
  });

  it('that failed lets a change pass only without resource limits, or for the device to refuse it', () => {
    const conflict = { ...failedReply(), code: ReplyCode.sourceAgainstCutFill };
    expect(parseResourceAssessReply(failedReply()).resourceStatus).toBe(isResourceOver);
    expect(parseResourceAssessReply(failedReply(), false).resourceStatus).toBe(notOver);
    expect(parseResourceAssessReply(conflict).resourceStatus).toBe(notOver);
  });
});
