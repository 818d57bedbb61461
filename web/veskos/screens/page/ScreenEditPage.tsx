import { useEffect } from 'react';
import { ScreenWorkArea } from '../editor/ScreenWorkArea';
import { CreateScreenDialogHost } from '../lifecycle/CreateScreenDialogHost';
import { ScreenListPane } from '../list/ScreenListPane';
import { ScreenEditRightContent } from '../panels/ScreenEditRightContent';
import { beginPageVisit } from './beginPageVisit';
import './screenEditPage.css';

/** The page on which screens are made and laid out. */
export function ScreenEditPage() {
  useEffect(beginPageVisit, []);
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
