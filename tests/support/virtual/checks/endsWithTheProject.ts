import type { MakeCheck } from '../Stage';
import { isRoutine } from '../virtualService';

/**
 * The cursor of a colour pick and a test pattern are taken off the devices whatever happens, and a hidden picture is put on
 * air again.
 */
const FAREWELL = /"cursor":.*"enable":0|"testPattern":{"enable":0|"changedValue":{"enable":1/;

/**
 * What the operator has asked for ends with the project: nothing of it reaches a device once that is closed, also when
 * the project is open again at once.
 */
export const endsWithTheProject: MakeCheck = ({ report, isDrawing }) => {
  let closedAtMs = Infinity;
  return {
    onStep({ by, name }) {
      // A busy page hears of the desk's keys and lever only afterwards, and then they are meant for what is open.
      if (name === 'reopenProject') closedAtMs = isDrawing() ? Infinity : performance.now();
      else if (by !== 'fault') closedAtMs = Infinity;
    },
    onSend(name, body) {
      // What was in the hand is sent at the moment of the closing.
      if (performance.now() > closedAtMs && !isRoutine(name) && !name.includes('select') && !FAREWELL.test(body))
        report(`a closed project gets a request: ${name}`, body);
    },
  };
};
