export * from './Fader';
