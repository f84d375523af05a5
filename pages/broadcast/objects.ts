export * from '#broadcast/objects';
