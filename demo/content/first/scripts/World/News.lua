return 'The valley will open soon.'
