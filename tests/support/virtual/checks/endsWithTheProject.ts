import { useProjectDeviceStore } from '../../../../web/veskos/api/stores/projectDevices';
import type { MakeCheck } from '../Stage';

/** What the page asks for by itself, and what belongs to the console. */
const ROUTINE = /^GET|login|lock|assess|video-station|resource|select/i;
/** The cursor of a colour pick is taken off the device whatever happens. */
const CURSOR = /"cursor":.*"enable":0/;

/** What the operator has asked for ends with the project: nothing of it reaches a device once that is closed. */
export const endsWithTheProject: MakeCheck = ({ report }) => {
  let { project } = useProjectDeviceStore.getState();
  let closedAtMs = Infinity;
  return {
    onStep({ by, name }) {
      if (by !== 'fault' && name !== 'reopenProject') closedAtMs = Infinity;
    },
    onSend(name, body) {
      const before = project;
      ({ project } = useProjectDeviceStore.getState());
      if (before && !project) closedAtMs = performance.now();
      if (performance.now() > closedAtMs && !ROUTINE.test(name) && !CURSOR.test(body))
        report(`a closed project gets a request: ${name}`, body);
    },
  };
};
