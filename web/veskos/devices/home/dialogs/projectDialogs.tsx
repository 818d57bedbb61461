import { Radio } from 'antd';
import { useEffect, useState } from 'react';
import { failedReply } from '../../../api/client/serviceReply';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import {
  addDevicesToProject,
  closeProject,
  createProject,
  findDevices,
  openProject,
  renameProject,
} from '../../../device/project/projectActions';
import { normalizeName } from '../../../device/texts/names';
import { UnsavedEditNote } from '../../../foundation/ui/DiscardGuard';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../../foundation/ui/TextField';
import { DevicePicker, useDevicePick } from './DevicePicker';
import { HomeDialog } from './HomeDialog';

const PICKER_WIDTH_PX = 520;

const useOpenProject = () => useProjectDeviceStore(({ project }) => project);

export function CreateProjectDialog() {
  const formatMessage = useFormatMessage();
  const { name, obstacle, drawField } = useProjectName();
  const { obstacleId, ...pick } = useDevicePick();
  return (
    <HomeDialog
      titleId="engineering-page-create"
      widthPx={PICKER_WIDTH_PX}
      obstacle={obstacle ?? (obstacleId && formatMessage({ id: obstacleId }))}
      act={() => createProject(name, pick.picked)}
    >
      {(submit) => (
        <>
          {drawField(submit)}
          <DevicePicker {...pick} />
          <UnsavedEditNote />
        </>
      )}
    </HomeDialog>
  );
}

export function RenameProjectDialog() {
  const oldName = useOpenProject()?.name;
  const { name, obstacle, drawField } = useProjectName(oldName);
  // Another console may have renamed the project unheard. Its name stays when nothing is typed here.
  const act = () => (name === oldName ? undefined : renameProject(name));
  return (
    <HomeDialog titleId="frame-project-rename" obstacle={obstacle} act={act}>
      {drawField}
    </HomeDialog>
  );
}

export function AddDevicesDialog() {
  const formatMessage = useFormatMessage();
  const { obstacleId, ...pick } = useDevicePick(useOpenProject()?.identify);
  const missingId = pick.picked.length > 0 ? obstacleId : 'no-device-msg';
  return (
    <HomeDialog
      titleId="device-home-add"
      okId="engineering-page-join"
      widthPx={PICKER_WIDTH_PX}
      obstacle={missingId && formatMessage({ id: missingId })}
      act={() => addDevicesToProject(pick.picked)}
    >
      <DevicePicker {...pick} />
    </HomeDialog>
  );
}

export function OpenProjectDialog() {
  const formatMessage = useFormatMessage();
  const projects = useProjectDeviceStore(({ projectList }) => projectList);
  const open = useOpenProject();
  const [ticked, setTicked] = useState(open?.identify);
  // Another console may have deleted the ticked project since. No other one takes its place before the operator says so.
  const chosen = ticked === undefined ? projects[0] : projects.find(({ identify }) => identify === ticked);
  // The projects are read again, since no report tells of one that another console has made or renamed.
  useEffect(() => void findDevices(), []);

  return (
    <HomeDialog
      titleId="frame-project-open"
      obstacle={
        chosen ? undefined : formatMessage({ id: projects.length > 0 ? 'please-select' : 'engineering-page-nodata' })
      }
      act={async () => (chosen && openProject(chosen.identify) ? undefined : failedReply('no such project'))}
    >
      <Radio.Group className="choices" value={chosen?.identify} onChange={({ target }) => setTicked(target.value)}>
        {projects.map(({ identify, name, snList }) => (
          <Radio key={identify} className="choice" value={identify} autoFocus={identify === chosen?.identify}>
            <strong className="ellipsis" title={name}>
              {name}
            </strong>
            <span className="quiet">{formatMessage({ id: 'frame-project-devices' }, { count: snList.length })}</span>
          </Radio>
        ))}
        {projects.length === 0 && <p>{formatMessage({ id: 'engineering-page-nodata' })}</p>}
      </Radio.Group>
      {chosen?.identify !== open?.identify && <UnsavedEditNote />}
    </HomeDialog>
  );
}

export function CloseProjectDialog() {
  const formatMessage = useFormatMessage();
  const name = useOpenProject()?.name ?? '';
  return (
    <HomeDialog titleId="frame-project-close" act={() => void closeProject()}>
      <p>{formatMessage({ id: 'frame-project-close-confirm' }, { name })}</p>
      <UnsavedEditNote />
    </HomeDialog>
  );
}

/** The name in a dialog about a project. It must not be empty, and no other project may have it. */
function useProjectName(ownName = '') {
  const formatMessage = useFormatMessage();
  const [typed, setTyped] = useState<string>();
  const text = typed ?? ownName;
  // The names as the dialog found them: the new project's own name is listed before the dialog closes.
  const [taken] = useState(() => useProjectDeviceStore.getState().projectList.filter(({ name }) => name !== ownName));
  const isTaken = taken.some(({ name }) => normalizeName(name) === normalizeName(text));
  const flaw = isTaken ? formatMessage({ id: 'engineering-name-exists' }) : undefined;
  return {
    name: text.trim(),
    obstacle: text.trim() ? flaw : formatMessage({ id: 'engineering-page-pleaseEnter' }),
    drawField: (submit: () => void) => (
      <TextField
        id="project-name"
        label={formatMessage({ id: 'engineering-page-name' })}
        takesFocus
        maxBytes={NAME_MAX_BYTES}
        flaw={flaw}
        value={text}
        onChange={setTyped}
        onEnter={submit}
      />
    ),
  };
}
