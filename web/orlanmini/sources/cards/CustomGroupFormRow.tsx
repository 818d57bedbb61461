import type { ReactNode } from 'react';
import './customGroupFormRow.css';

interface CustomGroupFormRowProps {
  label: ReactNode;
  required?: boolean;
  /** The ids by which tests and styles find the row, and the area around its control. */
  testerId?: string;
  nodeId?: string;
  controlTesterId?: string;
  controlNodeId?: string;
  children: ReactNode;
}

/** A row in the editor for groups: what is asked for, and its control. */
export function CustomGroupFormRow(props: CustomGroupFormRowProps) {
  const { label, required, testerId, nodeId, controlTesterId, controlNodeId, children } = props;
  return (
    <div className="custom-group-form-row" data-tester-id={testerId} data-figma-node-id={nodeId}>
      <span className="label">
        {required && <b>*</b>}
        {label}
      </span>
      <div data-tester-id={controlTesterId} data-figma-node-id={controlNodeId}>
        {children}
      </div>
    </div>
  );
}
