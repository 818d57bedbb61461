import { ServiceNotice } from '../../devices/home/frame/ServiceNotice';
import { cfg } from '../../foundation/config/runtimeConfig';
import icon from '../icon.svg';
import { AlertBar } from './AlertBar';
import { DeskSettingsMenu } from './DeskSettingsMenu';
import { DeviceChips } from './DeviceChips';
import { LookChoices } from './LookChoices';
import { ManualButton } from './ManualButton';
import { ProjectMenu } from './ProjectMenu';
import { SimulationMark } from './SimulationMark';
import { WindowButtons } from './WindowButtons';
import './topBar.css';

export function TopBar() {
  return (
    <header className="top-bar">
      <img src={icon} alt={cfg.softwareName} title={`${cfg.softwareName} ${cfg.version}`} width={24} height={24} />
      <ProjectMenu />
      <SimulationMark />
      <DeviceChips />
      <ServiceNotice />
      <AlertBar />
      <LookChoices />
      <DeskSettingsMenu />
      <ManualButton />
      <WindowButtons />
    </header>
  );
}
