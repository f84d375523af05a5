export * from '#broadcast/hud';
