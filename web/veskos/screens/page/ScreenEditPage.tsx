/*
 * Puts the screen list, the work area and the side content on one page, and ties a page visit to
 * the time that the page is mounted.
 */
import { useEffect } from 'react';
import { ScreenWorkArea } from '../editor/ScreenWorkArea';
import { CreateScreenDialogHost } from '../lifecycle/CreateScreenDialogHost';
import { ScreenListPane } from '../list/ScreenListPane';
import { ScreenEditRightContent } from '../panels/ScreenEditRightContent';
import { beginPageVisit } from './beginPageVisit';
import { useSelectedScreenDevices } from './useSelectedScreenDevices';
import './screenEditPage.css';

/** The page on which screens are made and laid out. */
export function ScreenEditPage() {
  // The returned function runs as the cleanup on unmount. With dependencies that change, it would
  // end the visit early.
  useEffect(beginPageVisit, []);
  useSelectedScreenDevices();
  return (
    <div className="screen-edit-page">
      <ScreenListPane />
      <div className="work-place">
        <ScreenWorkArea />
      </div>
      <ScreenEditRightContent />
      <CreateScreenDialogHost />
    </div>
  );
}
