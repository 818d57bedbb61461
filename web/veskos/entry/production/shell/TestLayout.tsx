import type { ReactNode } from 'react';
import './testLayout.css';

interface TestLayoutProps {
  left: ReactNode;
  center: ReactNode;
  right: ReactNode;
}

/** The frame of every test page: what there is to test, the test itself, and what came of it. */
export const TestLayout = ({ left, center, right }: TestLayoutProps) => (
  <div className="test-layout-container">
    <div className="test-layout-left">{left}</div>
    <div className="test-layout-center">{center}</div>
    <div className="test-layout-right">{right}</div>
  </div>
);
