/*
 * Turns two answers of the service, one about colours and one about fader positions, into lists
 * that go by the control indexes of the desk. Both are asked for together when the component is
 * mounted, and the lists stay empty until both have come, so that colours and positions appear in
 * one drawing. A screen runtime takes built-in colours and asks only for the positions. A refused
 * answer leaves its own part empty and does not touch the other.
 */
import { useEffect, useState } from 'react';
import { CALIBRATION_OK_CODES, isSuccess } from '../../api/client/serviceReply';
import { fetchTbarPosition } from '../../api/endpoints/stationRequests';
import { getVideoStationPeripheralLight } from '../../api/endpoints/videoStation';
import { TBAR_CONTROL_INDEX } from '../../device/levers/sliders';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { isRuntimeIn, SCREEN_RUNTIMES } from '../../foundation/config/runtimeGroups';
import { LightType } from '../../foundation/enums/consoleSettings';
import { ControlKind, KnobPushRodIndex } from '../../foundation/enums/desk';
import { logger } from '../../foundation/logging/logger';
import { toCssColour } from '../../foundation/utils/cssColours';
import { getDeskAddressee } from '../configuration/deskAddressee';
import type { ControlLight } from './controlPanel';

export interface DeskLightState {
  knokColorData: ControlLight[];
  pushColorData: ControlLight[];
  /** The positions of the faders, in per cent. */
  pushPostions: { index: number; percent: number }[];
}

const NOTHING: DeskLightState = { knokColorData: [], pushColorData: [], pushPostions: [] };

/**
 * The indexes run on from the first one without a gap: a first index of 4 and a count of 8 give 4
 * to 11. The members of the enum must therefore follow each other.
 */
const light = (type: ControlKind, first: KnobPushRodIndex, count: number): ControlLight[] =>
  Array.from({ length: count }, (_, place) => ({ type, index: first + place, color: 'var(--selected)' }));

/** The colours for a computer, which has no lights of its own to go by. */
const BUILT_IN_DESK_COLOURS = {
  knokColorData: light(ControlKind.knob, KnobPushRodIndex.knob1, 4),
  pushColorData: light(ControlKind.pushRod, KnobPushRodIndex.pushRod1, 8),
};

/** Reads how the knobs and faders of the desk are lit, and where the faders stand, when the page is opened. */
export function useDeskLightState(): DeskLightState {
  const [state, setState] = useState(NOTHING);
  useEffect(() => {
    // The answers may come after the component is gone. The cleanup sets this flag, and the late
    // result is then dropped.
    let isGone = false;
    void Promise.all([readColours(), readPositions()]).then(([colours, pushPostions]) => {
      if (!isGone) setState({ ...colours, pushPostions });
    });
    return () => {
      isGone = true;
    };
  }, []);
  return state;
}

/**
 * The service counts the levers from 0, while the faders of the desk come after
 * TBAR_CONTROL_INDEX. Lever 1 thus becomes TBAR_CONTROL_INDEX + 1. The colours of the faders get
 * the same offset, or light and position would belong to different faders.
 */
async function readPositions(): Promise<DeskLightState['pushPostions']> {
  const reply = await fetchTbarPosition(getDeskAddressee());
  // An accepted code alone is not enough, because filter below needs a list.
  if (!CALIBRATION_OK_CODES.includes(reply.code) || !Array.isArray(reply.data)) {
    logger.error('请求tabr位置异常:', reply);
    return [];
  }
  // The first lever is left out, because it is the T-bar.
  return reply.data
    .filter(({ index }) => index !== 0)
    .map(({ index, percent }) => ({ index: index + TBAR_CONTROL_INDEX, percent }));
}

async function readColours(): Promise<Pick<DeskLightState, 'knokColorData' | 'pushColorData'>> {
  if (isRuntimeIn(SCREEN_RUNTIMES, ConfigManage.getCfg()?.runtime)) return BUILT_IN_DESK_COLOURS;
  const reply = await getVideoStationPeripheralLight();
  const lights = isSuccess(reply) ? (reply.data ?? []) : [];
  // Picks the lights of one type and shifts their indexes by the offset. Knobs need no shift. A
  // light without a colour stays in the list, and its empty colour is not converted.
  const read = (lightType: LightType, type: ControlKind, offset: number): ControlLight[] =>
    lights
      .filter((one) => one.lightType === lightType)
      .map(({ index, color }) => ({ type, index: index + offset, color: color && toCssColour(color) }));
  return {
    knokColorData: read(LightType.midiknob, ControlKind.knob, 0),
    pushColorData: read(LightType.midibar, ControlKind.pushRod, TBAR_CONTROL_INDEX),
  };
}
