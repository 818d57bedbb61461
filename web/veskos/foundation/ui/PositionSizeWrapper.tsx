import type { CSSProperties, ReactNode } from 'react';

interface PositionSizeWrapperProps {
  size?: Pick<CSSProperties, 'width' | 'height'>;
  position?: CSSProperties;
  flex?: boolean;
  children?: ReactNode;
}

/** Gives its content a place and a size. */
export const PositionSizeWrapper = ({ size, position, flex, children }: PositionSizeWrapperProps) => (
  <div className="positionSizeWrapper" style={{ ...position, ...size, display: flex ? 'flex' : 'inline' }}>
    {children}
  </div>
);
