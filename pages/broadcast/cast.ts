export * from '#broadcast/cast';
