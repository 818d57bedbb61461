/*
 * Lays out the header of the console from left to right, with the project and its devices first
 * and the window's buttons last. The parts take no props from here apart from the logo's icon;
 * they read their own state.
 */
import { Logo } from '../../devices/home/branding/Logo';
import { ServiceNotice } from '../../devices/home/frame/ServiceNotice';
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
  // Some parts draw nothing at times: the simulation mark without simulated devices, the manual
  // and window buttons without a desktop bridge.
  return (
    <header className="top-bar">
      <Logo standard={icon} />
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
