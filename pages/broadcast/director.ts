export * from '#broadcast/director';
