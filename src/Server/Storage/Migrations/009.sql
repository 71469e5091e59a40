-- The boards add up all runs of an instrument, or those of a week.
create index runs_by_instrument on runs (instrument, day, lesson, learner, cells);
