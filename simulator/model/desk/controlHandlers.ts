/*
 * Carries out what is done on a desk: keys, faders, T-bar calibration, and the binding of small
 * consoles to a client and a switcher. A small console keeps a desk of its own, while the large
 * one uses the desk in the shared state, so most handlers first find out which of them a request
 * means. Bindings come before use: faders move by the names bound to them, and a client must be
 * bound before it may store data on a small console.
 */
import type { DESK_CONTROL_ENDPOINTS } from '../../../web/veskos/api/contract/desk/controls';
import { CalibrationSignal, KeyActionState } from '../../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { calibrateLever } from './calibrateLever';
import { findDesk, findDeskOwner } from './findDesk';
import { pressKey, releaseKey } from './keys/pressKey';
import { noteCommand } from './keys/sendCommand';
import { findLever, getLever, toLeverPosition } from './levers';
import { bindSwitcher, getMiniBinding, requireBoundClient, toClientBinding, toSwitcherBinding } from './miniBinding';

export const controlHandlers: Handlers<typeof DESK_CONTROL_ENDPOINTS> = {
  'PUT vexhub/video-station/data-change'(step) {
    // Without `Proxy` the headers only tell which device the page has entered, and that may be a small console too.
    const owner = Number(step.headers.proxy) ? findDeskOwner(step) : null;
    // The client is checked before the snapshot is written, so a refused one leaves the old
    // snapshot in place.
    if (owner) requireBoundClient(owner, step.headers.authorization);
    (owner?.desk ?? step.state.desk).businessSnapshot = step.body;
  },

  'POST vexhub/video-station/key/command'(step) {
    const desk = findDesk(step);
    desk.keyCommand = step.body;
    noteCommand(desk, step.body);
  },

  'PUT vexhub/video-station/key/action'(step) {
    // One object serves the whole list, so that all keys of a request act on the same desk. They
    // are handled in the order sent, and every state other than `down` counts as a release.
    const owner = findDeskOwner(step);
    const used = { step, owner, desk: owner?.desk ?? step.state.desk };
    for (const { key, state } of step.body) (state === KeyActionState.down ? pressKey : releaseKey)(used, key);
  },

  'PUT vexhub/video-station/key/response-state'({ state, body }) {
    // This goes straight to the desk in the shared state, whichever device the request names.
    state.desk.keyResponse = body.state;
  },

  'POST vexhub/video-station/midi/binding'(step) {
    // Only these three fields are kept and sent back. The new list replaces the old one entirely,
    // so an empty list unbinds every control.
    const attributes = step.body.attributes.map(({ unique, type, index }) => ({ unique, type, index }));
    findDesk(step).midiBindings = attributes;
    return { attributes };
  },

  /** Moves the motors of the faders. A value that no fader is bound to moves none. */
  'PUT vexhub/video-station/midi/bar-position'(step) {
    const desk = findDesk(step);
    // The loop runs over the bindings, not the values, so a value with an unknown name has no
    // effect. If a name is sent twice, as 40 and then 60, the last one counts. A binding without a
    // lever, such as a knob, is skipped, while a value of 0 still moves its fader, because the
    // entry is tested and not the number.
    for (const binding of desk.midiBindings) {
      const lever = findLever(desk, binding);
      const position = step.body.findLast(({ unique }) => unique === binding.unique);
      if (lever && position) lever.percent = position.value;
    }
  },

  'PUT vexhub/video-station/midi/bar-state'(step) {
    findDesk(step).barSendState = step.body.isNotSend;
  },

  /** Does nothing: the page does not read the answer, and nothing is known to follow from it. */
  'GET vexhub/video-station/midi/push-default': () => {},

  'GET vexhub/video-station/midi/tbar-position': (step) => findDesk(step).levers.map(toLeverPosition),

  'GET vexhub/video-station/midi/tbar-tolerance': (step) =>
    findDesk(step).levers.map(({ index, tolerance }) => ({ index, tolerance })),

  'PUT vexhub/video-station/bar-calibration'(step) {
    const { id, signal, tolerance } = step.body;
    const desk = findDesk(step);
    const owner = findDeskOwner(step);
    // The tolerance is stored before the step is judged, so it stays even if that step turns out
    // abnormal. A request with the signal `tolerance` ends here and takes no calibration step.
    getLever(desk, id).tolerance = tolerance;
    const isNormal = signal === CalibrationSignal.tolerance || calibrateLever(desk, id, signal);
    // Only a desk that belongs to a device gets this report; for the desk in the shared state the
    // reply has to do.
    if (owner) step.report(owner, DeviceReportTag.tBarToleranceTag, { tolerance });
    return { abnormal: isNormal ? OnOff.off : OnOff.on };
  },

  'GET video-station/binding': ({ device }) => ({ ...toClientBinding(device), ...toSwitcherBinding(device) }),

  'POST video-station/binding'(step) {
    const { videoStationSn, deviceSn } = step.body;
    // The request names the small console twice, as its target and in its body, and both must
    // agree before a switcher is bound.
    if (videoStationSn !== step.device.baseInfo.sn) refuse(`this is not ${videoStationSn}`);
    bindSwitcher(step, step.device, deviceSn);
  },

  'GET video-station/client-binding': ({ device }) => toClientBinding(device),

  'POST video-station/client-binding'({ device, body, report }) {
    // Has to come before the report, which reads the binding back from the device.
    getMiniBinding(device).uuid = body.uuid;
    report(device, DeviceReportTag.miniBindingReportTag, toClientBinding(device));
  },

  'POST video-station/data-sync'({ device, body }) {
    // Requires the client that `client-binding` has stored; for another one the saved preset stays
    // untouched.
    requireBoundClient(device, body.uuid);
    getMiniBinding(device).savedPreset = body.data;
  },
};
