import { useStore } from 'zustand';
import { ConfigType } from '../../foundation/enums/deskConfig';
import { ConfigEditor } from '../editor/ConfigEditor';
import { HabitEditor } from '../habits/HabitEditor';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigListView } from './ConfigListView';
import './deskConfigPage.css';

/** Each view fills the page. It is left by setting `configType` back to `defalut`. */
const VIEWS = {
  [ConfigType.defalut]: ConfigListView,
  [ConfigType.customConfig]: ConfigEditor,
  [ConfigType.useConfig]: HabitEditor,
};

/** The page on which a desk is laid out: its configurations and habits, and the editors of both. */
export function DeskConfigPage() {
  const View = VIEWS[useStore(CustomConfigStore, ({ configType }) => configType)];
  return (
    <div className="desk-config">
      <View />
    </div>
  );
}
