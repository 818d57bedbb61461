import type { CSSProperties, ReactNode } from 'react';

interface PositionSizeWrapperProps {
  size?: Pick<CSSProperties, 'width' | 'height'>;
  position?: CSSProperties;
  flex?: boolean;
  children?: ReactNode;
}

/** Places its content at a position with a size. */
export const PositionSizeWrapper = ({ size, position, flex, children }: PositionSizeWrapperProps) => (
  <div className="positionSizeWrapper" style={{ ...position, ...size, display: flex ? 'flex' : 'inline' }}>
    {children}
  </div>
);
